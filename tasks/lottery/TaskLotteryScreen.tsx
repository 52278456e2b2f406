import { useIsFocused } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { Image } from 'expo-image';
import { LinearGradient } from 'expo-linear-gradient';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Defs, Pattern, Rect } from 'react-native-svg';
import wheel from '@/assets/task-center/wheel.svg';
import { confirmedChange } from '@/foundation/api/confirmedChange';
import { taskCenterInviteQuery } from '@/foundation/api/taskCenter/invites';
import {
  lotteryChancesQuery,
  postTaskCenterLotteryDraw,
  type TaskCenterLotteryDraw,
} from '@/foundation/api/taskCenter/lottery';
import { rewardsLedgerQuery } from '@/foundation/api/taskCenter/points';
import { pullTaskCenter, refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { fixedColors } from '@/foundation/theme/tokens';
import { Button } from '@/foundation/ui/Button';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { Page } from '@/foundation/ui/page/Page';
import { PointsCoin } from '@/foundation/ui/PointsCoin';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { toastFailure } from '@/foundation/ui/attempt';
import { useAction } from '@/foundation/ui/useAction';
import { CoinBurst } from '@/tasks/parts/CoinBurst';
import { formatTaskCenterAmount } from '@/tasks/parts/amounts';
import { createIdempotentCall } from '@/foundation/api/idempotentCall';
import { findNewRows } from '@/foundation/api/findNewRows';
import { fetchFresh } from '@/foundation/query/queryClient';
import { TaskCenterActionModal } from '@/tasks/parts/TaskCenterActionModal';
import { TASK_CENTER_ACCENT } from '@/tasks/parts/taskCenterAccent';
import { useTaskCenterRefreshOnFocus } from '@/tasks/parts/useTaskCenterRefreshOnFocus';
import { RecentDraws } from './RecentDraws';

const MOST_REWARDS = 30;

const drawOnce = createIdempotentCall();

async function drawPrize(): Promise<TaskCenterLotteryDraw> {
  const newRewards = await findNewRows(() =>
    fetchFresh(rewardsLedgerQuery(language.get(), MOST_REWARDS)),
  );
  return drawOnce('draw', (key) =>
    confirmedChange(
      () => postTaskCenterLotteryDraw(key),
      async () => {
        const prize = (await newRewards()).find(({ bizType }) => bizType === 'lottery');
        return prize && { amount: prize.delta, asset: prize.asset };
      },
      'taskCenter.rewards.unconfirmed',
    ),
  );
}

const pull = () =>
  pullTaskCenter(
    taskCenterInviteQuery(),
    rewardsLedgerQuery(language.get(), MOST_REWARDS),
    lotteryChancesQuery(),
  );

/** The lottery: each invited friend who has become active gives a draw. */
export function TaskLotteryScreen() {
  const t = useTexts();
  const invite = useQuery(taskCenterInviteQuery());
  useTaskCenterRefreshOnFocus(pull);
  return (
    <Page title={t('taskCenter.lottery.title')} onRefresh={pull}>
      <Loaded query={invite} failed="assets.loadFailed">
        {({ availableLotteryChances: chances }) => <Lottery chances={chances} />}
      </Loaded>
    </Page>
  );
}

function Lottery({ chances }: { chances: number }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const locale = useStore(language);
  const rewards = useQuery(rewardsLedgerQuery(locale, MOST_REWARDS));
  const used = useQuery(lotteryChancesQuery());
  const isFocused = useIsFocused();
  const [won, setWon] = useState<TaskCenterLotteryDraw & { isLast: boolean }>();

  const drawing = useAction(
    async () => {
      const prize = await drawPrize();
      // Decided once, so that the buttons don't change while the user is about to tap one.
      setWon({ ...prize, isLast: chances <= 1 });
      void refreshTaskCenter();
    },
    (error) => {
      toastFailure('assets.loadFailed')(error);
      void refreshTaskCenter();
    },
  );
  const draw = () => {
    if (chances > 0) return void drawing.run();
    showToast({ type: 'info', text1: t('taskCenter.lottery.noChance') });
  };
  const close = () => setWon(undefined);
  const ok = { label: t('common.confirm'), onPress: close };
  const again = {
    label: t('taskCenter.lottery.again'),
    onPress() {
      close();
      draw();
    },
  };
  const mayGoOn = won?.isLast === false;
  return (
    <>
      <LinearGradient
        colors={TASK_CENTER_ACCENT.hero}
        style={[styles.stage, { borderRadius: theme.radius.xxl }]}
      >
        <Grid />
        <Image aria-hidden source={wheel} style={styles.wheel} />
      </LinearGradient>
      <Text style={[common.titleMd, styles.left]}>
        {t('taskCenter.lottery.remaining', { count: chances })}
      </Text>
      <Button
        block
        label={t('taskCenter.lottery.start')}
        loading={drawing.isRunning}
        onPress={draw}
      />
      <RecentDraws rewards={rewards} chances={used} />
      <TaskCenterActionModal
        // A user who has gone on to another page sees the prize once they are back.
        visible={!!won && isFocused}
        iconNode={
          <View>
            <PointsCoin size={84} />
            {won && <CoinBurst />}
          </View>
        }
        title={t('taskCenter.lottery.winTitle')}
        highlight={
          won &&
          t('taskCenter.lottery.winHighlightAsset', {
            amount: formatTaskCenterAmount(won.amount),
            asset: won.asset,
          })
        }
        subtitle={t('taskCenter.lottery.winHighlight')}
        primary={mayGoOn ? again : ok}
        secondary={mayGoOn ? ok : undefined}
        onClose={close}
      />
    </>
  );
}

/** Thin lines behind the wheel. */
function Grid() {
  return (
    <View aria-hidden style={StyleSheet.absoluteFill}>
      <Svg width="100%" height="100%">
        <Defs>
          <Pattern id="grid" width="20.5" height="20.5" patternUnits="userSpaceOnUse">
            <Rect width="20.5" height="1" fill={fixedColors.black} fillOpacity="0.22" />
            <Rect width="1" height="20.5" fill={fixedColors.black} fillOpacity="0.14" />
          </Pattern>
        </Defs>
        <Rect width="100%" height="100%" fill="url(#grid)" />
      </Svg>
    </View>
  );
}

const styles = StyleSheet.create({
  stage: { alignItems: 'center', paddingVertical: 20, overflow: 'hidden' },
  wheel: { width: '84%', maxWidth: 340, aspectRatio: 1 },
  left: { textAlign: 'center' },
});
