import { useNavigation } from '@react-navigation/native';
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import type { TaskCenterHome } from '@/foundation/api/taskCenter/home';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { PointsCoin } from '@/foundation/ui/PointsCoin';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { formatBalance } from '@/tasks/parts/amounts';
import { TASK_CENTER_ACCENT } from '@/tasks/parts/taskCenterAccent';

/** The user's points, and the ways to use them. */
export function PointsHero({ home }: { home: TaskCenterHome }) {
  const t = useTexts();
  const navigation = useNavigation();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { todayEarnedPoints, checkin, lotteryChances } = home;
  const stats = [
    [`+${formatBalance(todayEarnedPoints)}`, t('taskCenter.home.statTodayEarned')],
    [
      t('taskCenter.home.statUnitDays', { v: formatBalance(checkin.streakDays) }),
      t('taskCenter.home.statStreak'),
    ],
    [
      t('taskCenter.home.statUnitTimes', { v: formatBalance(lotteryChances) }),
      t('taskCenter.home.statLottery'),
    ],
  ] as const;
  return (
    <LinearGradient
      colors={TASK_CENTER_ACCENT.hero}
      style={[styles.card, { borderRadius: theme.radius.xxl }]}
    >
      <View pointerEvents="none" style={styles.coins}>
        <PointsCoin size={84} style={styles.coin} />
        <PointsCoin size={34} style={styles.small} />
      </View>
      <Text style={[common.subText, styles.soft]}>{t('taskCenter.home.balanceLabel')}</Text>
      <Text {...SNUG_TEXT} adjustsFontSizeToFit style={styles.balance}>
        {formatBalance(home.balance)}
      </Text>
      <View style={styles.stats}>
        {stats.map(([value, label]) => (
          <View key={label} style={styles.stat}>
            <Text {...SNUG_TEXT} style={[common.rowTitleMedium, styles.white]}>
              {value}
            </Text>
            <Text {...SNUG_TEXT} style={[styles.label, styles.soft]}>
              {label}
            </Text>
          </View>
        ))}
      </View>
      <View style={styles.actions}>
        <Tappable
          onPress={() => navigation.navigate('TaskRewards')}
          style={[common.btnPrimary, styles.action, styles.solid]}
        >
          <Text {...SNUG_TEXT} style={[common.btnPrimaryText, styles.blue]}>
            {t('taskCenter.home.heroRedeem')}
          </Text>
        </Tappable>
        <Tappable
          onPress={() => navigation.navigate('TaskRewardsLedger')}
          style={[common.btnPrimary, styles.action, styles.veiled]}
        >
          <Text {...SNUG_TEXT} numberOfLines={2} style={[common.btnPrimaryText, styles.centred]}>
            {t('taskCenter.pointsDetail.title')}
          </Text>
        </Tappable>
      </View>
    </LinearGradient>
  );
}

const { white, soft, veil, primary } = TASK_CENTER_ACCENT;
const styles = StyleSheet.create({
  card: { padding: 20, overflow: 'hidden' },
  centred: { textAlign: 'center' },
  coins: { position: 'absolute', top: 0, right: 0, width: 150, height: 100 },
  coin: { position: 'absolute', top: 12, right: 16, transform: [{ rotate: '12deg' }] },
  small: { position: 'absolute', top: 60, right: 100, transform: [{ rotate: '-16deg' }] },
  soft: { color: soft },
  white: { color: white },
  blue: { color: primary },
  balance: { maxWidth: '62%', color: white, fontSize: 40, lineHeight: 50, fontWeight: '800' },
  stats: {
    flexDirection: 'row',
    marginTop: 18,
    paddingVertical: 12,
    borderRadius: 14,
    backgroundColor: veil,
  },
  stat: { flex: 1, alignItems: 'center', gap: 2, paddingHorizontal: 4 },
  label: { ...typography.caption },
  actions: { flexDirection: 'row', gap: 12, marginTop: 14 },
  action: { flex: 1, paddingHorizontal: 8 },
  solid: { backgroundColor: white },
  veiled: { backgroundColor: veil },
});
