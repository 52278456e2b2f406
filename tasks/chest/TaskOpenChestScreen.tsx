/*
 * Lets a new user open the chest and then shows the rewards. `TaskOpenChestScreen` loads the state
 * and `Chest` runs the opening: shake, burst, dialog, refresh. During that run the local `show`
 * decides what the stage and the text display; otherwise the server's data does. Before the chest
 * can be opened, a timer keeps the waiting text current and asks the server again when the time
 * has come.
 */
import { useIsFocused } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { confirmedChange } from '@/foundation/api/confirmedChange';
import {
  openTaskCenterNewbieChest,
  taskCenterNewbieQuery,
  type ChestOpenResult,
  type TaskCenterNewbie,
} from '@/foundation/api/taskCenter/newbie';
import { pullTaskCenter, refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { ApiError } from '@/foundation/api/apiError';
import { delay } from '@/foundation/flow/withTimeout';
import { t as say, useTexts, type Translate } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { Page } from '@/foundation/ui/page/Page';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { toastFailure } from '@/foundation/ui/attempt';
import { useAction } from '@/foundation/ui/useAction';
import { formatTaskCenterCountdown } from '@/tasks/parts/times';
import { useTaskCenterRefreshOnFocus } from '@/tasks/parts/useTaskCenterRefreshOnFocus';
import { ChestRewardDialog } from './ChestRewardDialog';
import { TaskChestStage, type TaskChestStageState } from './TaskChestStage';

/** The chest shakes at least this long, even if the answer is quick. */
const SHAKES_MS = 900;
/**
 * How long the open chest is seen before the dialog appears; the stage's burst of 900 ms is then
 * already fading.
 */
const BURSTS_MS = 620;

/**
 * 'still' means that no opening is under way and the server's state is displayed.
 */
type Show = 'still' | 'opening' | 'bursting';

function chestStageState({ canOpen, status }: TaskCenterNewbie, show: Show): TaskChestStageState {
  // Comes first because `newbie` still holds the state from before the opening while the animation
  // runs.
  if (show !== 'still') return show === 'bursting' ? 'opened' : 'opening';
  if (status === 'opened') return 'opened';
  return canOpen ? 'ready' : 'locked';
}

function chestStatusText(newbie: TaskCenterNewbie, show: Show, now: number, t: Translate): string {
  if (show !== 'still') return t('taskCenter.openChest.opening');
  if (newbie.canOpen) return t('taskCenter.openChest.hint');
  if (newbie.status === 'opened') return t('taskCenter.openChest.opened');
  // Takes `now` from the caller's timer, so each tick yields a new text. Without a countdown to
  // show, a general text takes its place.
  const time = formatTaskCenterCountdown(newbie.openableAt, now);
  return time ? t('taskCenter.openChest.waitHint', { time }) : t('taskCenter.openChest.notReady');
}

/**
 * Recognises by the server's wording that the chest's time has not come. If that wording changes,
 * such errors fall through to the general failure message.
 */
const isTooEarly = (error: unknown) =>
  error instanceof ApiError && /not openable|claimed|too early/i.test(error.serverText ?? '');

/** Opening the chest a second time returns the same rewards. */
const openChest = () => confirmedChange(openTaskCenterNewbieChest, openTaskCenterNewbieChest);

/**
 * Being too early is shown as information, not as an error. The page evidently had an outdated
 * state then, so the data is fetched again.
 */
function showOpenFailure(error: unknown): void {
  if (!isTooEarly(error)) {
    return toastFailure('assets.loadFailed')(error);
  }
  const text1 = say('taskCenter.newbie.claimedHint');
  showToast({ type: 'info', text1, text2: say('taskCenter.newbie.claimSuccessSub') });
  void refreshTaskCenter();
}

/**
 * Defined outside the component, so the focus hook gets the same function on every render.
 */
const pull = () => pullTaskCenter(taskCenterNewbieQuery());

/** The page on which new users open their chest. */
export function TaskOpenChestScreen() {
  const t = useTexts();
  const query = useQuery(taskCenterNewbieQuery());
  useTaskCenterRefreshOnFocus(pull);
  return (
    <Page title={t('taskCenter.openChest.title')} onRefresh={pull}>
      <Loaded query={query} failed="assets.loadFailed">
        {(newbie) => <Chest newbie={newbie} />}
      </Loaded>
    </Page>
  );
}

function Chest({ newbie }: { newbie: TaskCenterNewbie }) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const [show, setShow] = useState<Show>('still');
  const [result, setResult] = useState<ChestOpenResult>();
  const isFocused = useIsFocused();
  const opening = useAction(
    async () => {
      setShow('opening');
      // Waits for the later of the two: an answer after 200 ms is held until 900, one after 2
      // seconds is not delayed further. A failed request rejects at once, without waiting for the
      // shaking to end.
      const [opened] = await Promise.all([openChest(), delay(SHAKES_MS)]);
      // Makes the stage state 'opened', and this change is what sets off its burst.
      setShow('bursting');
      await delay(BURSTS_MS);
      // Set before the refresh, so that the rewards don't have to wait for another request.
      setResult(opened);
      await refreshTaskCenter();
      // Only after the refresh: earlier, the old `newbie` could still say that the chest can be
      // opened, and the stage would fall back to 'ready'.
      setShow('still');
    },
    (error) => {
      // Ends the shaking before the message appears; the chest goes back to what the server last
      // said.
      setShow('still');
      showOpenFailure(error);
    },
  );
  // null stops the timer, as there is nothing to wait for once the chest can be opened or has
  // been.
  const now = useTaskCenterOpenableCountdown(
    newbie.canOpen || newbie.status === 'opened' ? null : newbie.openableAt,
  );
  const isReady = newbie.canOpen && show === 'still';
  const pressOpen = () => {
    // Stage and button both end up here. A result that has not been closed yet also blocks a new
    // opening, even while the dialog is hidden because another page is in front.
    if (isReady && !result) void opening.run();
  };
  return (
    <>
      <TaskChestStage
        state={chestStageState(newbie, show)}
        disabled={!isReady}
        onPress={pressOpen}
      />
      <Text aria-live="polite" style={[common.bodyText, styles.line]}>
        {chestStatusText(newbie, show, now, t)}
      </Text>
      <Button
        block
        label={t('taskCenter.newbie.openNow')}
        disabled={!newbie.canOpen}
        loading={show !== 'still'}
        onPress={pressOpen}
      />
      {/* A user who has gone on to another page sees it once they are back. */}
      <ChestRewardDialog
        result={isFocused ? result : undefined}
        onClose={() => setResult(undefined)}
      />
    </>
  );
}

/** The present time, updated every second until the chest can be opened; then the server is asked once. */
function useTaskCenterOpenableCountdown(openableAt: string | null): number {
  const [now, setNow] = useState(() => Date.now());
  useEffect(() => {
    const time = Date.parse(openableAt ?? '');
    // Without a readable time no timer is started, and `now` stays as it was.
    if (Number.isNaN(time)) return undefined;
    // Belongs to this run of the effect, so a new `openableAt` may ask once more.
    let hasAsked = false;
    const timer = setInterval(() => {
      setNow(Date.now());
      // Later ticks go on updating the time but send no further requests, even if the server still
      // says that the chest is closed.
      if (time > Date.now() || hasAsked) return;
      hasAsked = true;
      void refreshTaskCenter();
    }, 1000);
    // Stops the ticking when the page goes away or the time changes; otherwise several timers
    // would run side by side.
    return () => clearInterval(timer);
  }, [openableAt]);
  return now;
}

const styles = StyleSheet.create({ line: { textAlign: 'center', paddingVertical: 8 } });
