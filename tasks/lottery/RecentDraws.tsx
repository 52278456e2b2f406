import { StyleSheet, Text, View } from 'react-native';
import type { TaskCenterLotteryChance } from '@/foundation/api/taskCenter/lottery';
import type { TaskCenterLedgerEntry } from '@/foundation/api/taskCenter/points';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { timeZone } from '@/foundation/time/present';
import { ListGroup } from '@/foundation/ui/ListRow';
import { Loaded, type LoadedQuery } from '@/foundation/ui/page/Loaded';
import { formatTaskCenterAmount, isPositiveAmount } from '@/tasks/parts/amounts';
import { SectionHeader } from '@/tasks/parts/SectionHeader';
import { formatTaskCenterDateTime } from '@/tasks/parts/times';
import { localizedLedgerTitle } from '@/tasks/rewards/ledgerRows';

const MOST = 10;

interface RecentDrawsProps {
  rewards: LoadedQuery<TaskCenterLedgerEntry[]>;
  chances: LoadedQuery<TaskCenterLotteryChance[]>;
}

/** The latest lottery prizes; without any in the ledger, at least the date of the last draw. */
export function RecentDraws({ rewards, chances }: RecentDrawsProps) {
  const t = useTexts();
  const zone = useStore(timeZone);
  const locale = useStore(language);
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <View style={styles.section}>
      <SectionHeader title={t('taskCenter.lottery.recent')} />
      <Loaded query={rewards} failed="assets.loadFailed">
        {(ledger) => {
          const won = ledger
            .filter(({ bizType }) => bizType === 'lottery')
            .map((entry) => ({
              id: entry.id,
              title: localizedLedgerTitle(entry, t, locale) || t('taskCenter.lottery.winTitle'),
              date: entry.createdAt,
              prize: isPositiveAmount(entry.delta)
                ? `+${formatTaskCenterAmount(entry.delta)} ${entry.asset}`.trim()
                : '',
              isDollar: entry.asset === 'USDT',
            }));
          const used = (chances.data ?? [])
            .filter(({ status }) => status === 'used')
            .map(({ id, usedAt, createdAt }) => ({
              id,
              title: t('taskCenter.lottery.usedChance'),
              date: usedAt ?? createdAt,
              prize: '',
              isDollar: false,
            }));
          const rows = (won.length > 0 ? won : used).slice(0, MOST);
          return (
            <ListGroup>
              {rows.map(({ id, title, date, prize, isDollar }) => (
                <View key={id} style={common.pictureRow}>
                  <View style={common.pictureRowTexts}>
                    <Text numberOfLines={1} style={common.rowTitle}>
                      {title}
                    </Text>
                    <Text style={common.subText}>{formatTaskCenterDateTime(date, zone)}</Text>
                  </View>
                  <Text
                    style={[
                      common.rowTitleMedium,
                      { color: isDollar ? theme.v9.income : theme.v9.brandDeep },
                    ]}
                  >
                    {prize}
                  </Text>
                </View>
              ))}
              {rows.length === 0 && (
                <Text style={[common.subText, styles.empty]}>
                  {t('taskCenter.lottery.emptyRecent')}
                </Text>
              )}
            </ListGroup>
          );
        }}
      </Loaded>
    </View>
  );
}

const styles = StyleSheet.create({
  section: { gap: 8 },
  empty: { padding: 24, textAlign: 'center' },
});
