import { StyleSheet, Text, View } from 'react-native';
import type { SocialTaskReward } from '@/foundation/api/social/reward';
import { useTexts, type Translate } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Dialog } from '@/foundation/ui/layers/Dialog';
import { PointsCoin } from '@/foundation/ui/PointsCoin';
import { resolvePostRewardModalKind } from '@/tasks/rewards/socialReward';
import { postPublishPipeline, usePostPublishState } from './postPublishPipeline';

const todayText = ({ todayCount, dailyLimit }: SocialTaskReward, t: Translate): string =>
  dailyLimit === null
    ? t('discover.today.posts', { count: todayCount })
    : t('discover.today.ofLimit', { count: todayCount, limit: dailyLimit });

function drawsText(reward: SocialTaskReward, t: Translate): string {
  const count = todayText(reward, t);
  if (reward.dailyLimit === null) return count;
  const left = Math.max(0, reward.dailyLimit - reward.todayCount);
  return left > 0 ? t('discover.drawsLeft', { count, left }) : t('discover.drawsOver', { count });
}

/** Shows whether a published post has won a prize. */
export function PostRewardModalHost() {
  const { reward } = usePostPublishState();
  const close = () => postPublishPipeline()?.dismissPostReward();
  return (
    <Dialog visible={reward !== undefined} onClose={close}>
      {reward && <PostRewardCard reward={reward} onClose={close} />}
    </Dialog>
  );
}

function PostRewardCard({ reward, onClose }: { reward: SocialTaskReward; onClose(): void }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  if (resolvePostRewardModalKind(reward) === 'win') {
    return (
      <View style={styles.card}>
        <View style={[styles.glow, { backgroundColor: theme.v9.gold }]}>
          <PointsCoin size={72} />
        </View>
        <Text style={common.subText}>{t('discover.rewardDraw')}</Text>
        <Text style={[common.headerTitle, styles.middle]}>{t('discover.rewardWon')}</Text>
        <Text style={common.titleLg}>
          +{reward.points} {t('discover.points')}
        </Text>
        <Text style={[common.subText, styles.middle]}>
          {t('discover.rewardAdded', { count: todayText(reward, t) })}
        </Text>
        <Button block label={t('discover.claimReward')} onPress={onClose} />
      </View>
    );
  }
  return (
    <View style={styles.card}>
      <View style={[styles.stamp, { backgroundColor: theme.v9.brandSoft }]}>
        <Text style={[common.titleMd, { color: theme.v9.brandDeep }]}>帖</Text>
      </View>
      <Text style={common.headerTitle}>{t('discover.rewardLostTitle')}</Text>
      <Text style={[common.rowValue, styles.middle]}>{t('discover.rewardLost')}</Text>
      <Text style={[common.subText, styles.pill, { backgroundColor: theme.v9.bgField }]}>
        {drawsText(reward, t)}
      </Text>
      <Button block label={t('discover.gotIt')} onPress={onClose} />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: 10 },
  middle: { textAlign: 'center' },
  glow: {
    width: 104,
    height: 104,
    borderRadius: 52,
    alignItems: 'center',
    justifyContent: 'center',
  },
  stamp: {
    width: 56,
    height: 56,
    borderRadius: 14,
    alignItems: 'center',
    justifyContent: 'center',
  },
  pill: {
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: 14,
    overflow: 'hidden',
    textAlign: 'center',
  },
});
