/*
 * Shows the new users' chest with a progress bar and one action that depends on how far the user
 * has come. A press opens the chest page, leads to the missing tasks, claims the chest or explains
 * why there is nothing to do yet. Claiming runs through `claimChest`, which ends by refreshing the
 * task center data, so the card's next look comes from the server's answer and not from local
 * state.
 */
import { useNavigation } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import { confirmedChange } from '@/foundation/api/confirmedChange';
import {
  claimTaskCenterNewbieChest,
  taskCenterNewbieQuery,
  type TaskCenterNewbie,
} from '@/foundation/api/taskCenter/newbie';
import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { t as say, useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { fetchFresh } from '@/foundation/query/queryClient';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Tappable } from '@/foundation/ui/Tappable';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction } from '@/foundation/ui/useAction';
import { isEveryTaskDone } from '@/tasks/newbie/newbieRules';
import { ChestDrawing } from './ChestDrawing';

async function claimChest(): Promise<void> {
  try {
    // The second function looks up whether a claim got through when its answer was lost. If the
    // chest can no longer be claimed, it gives true; if it still can, `false || undefined` gives
    // undefined, meaning that no claim was found.
    await confirmedChange(
      () => claimTaskCenterNewbieChest().then(() => true),
      // It can be claimed once.
      async () => !(await fetchFresh(taskCenterNewbieQuery())).canClaim || undefined,
    );
    // `say` is the translation function for use outside components, where the `useTexts` hook
    // can't be called.
    const text1 = say('taskCenter.newbie.claimSuccess');
    const text2 = say('taskCenter.newbie.claimSuccessSub');
    showToast({ type: 'success', text1, text2 });
  } finally {
    // Also runs after a failure, as the card may have been showing an outdated state. The error
    // still reaches `useAction` afterwards.
    await refreshTaskCenter();
  }
}

/**
 * The order matters: a chest that can be opened says so before claiming is considered. While a
 * claim is running, the card shows the loading text instead.
 */
function chestActionText({ canOpen, canClaim, status }: TaskCenterNewbie): PlainTextKey {
  if (canOpen) return 'taskCenter.newbie.openNow';
  if (canClaim) return 'taskCenter.newbie.claim';
  return status === 'claimed' ? 'taskCenter.newbie.claimed' : 'taskCenter.home.chestBannerCta';
}

interface ChestCardProps {
  newbie: TaskCenterNewbie;
  onShowTasks(): void;
}

/** The chest for new users, with the number of tasks that are still missing. */
export function ChestCard({ newbie, onShowTasks }: ChestCardProps) {
  const t = useTexts();
  const navigation = useNavigation();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { v9 } = theme;
  const { items, canOpen, canClaim, status } = newbie;
  // Just the number counts for the bar, which fills from the left: with the second and fourth of
  // five tasks done, the first two parts are coloured.
  const done = items.filter((item) => item.status === 'done').length;
  const claiming = useAction(claimChest, 'taskCenter.newbie.claimFailed');
  // The checks go from the most advanced state down, and each one ends the handler. Moving the
  // test for missing tasks to the top would keep a user from a chest that is ready to open.
  const pressChest = () => {
    if (canOpen) return navigation.navigate('TaskOpenChest');
    if (!isEveryTaskDone(newbie)) return onShowTasks();
    if (canClaim) return void claiming.run();
    // All tasks are done, yet the chest can be neither claimed nor opened: it is still locked.
    if (status !== 'claimed') {
      return showToast({ type: 'info', text1: t('taskCenter.newbie.claimLocked') });
    }
    // What remains is a claimed chest whose time has not come.
    const text2 = t('taskCenter.newbie.claimSuccessSub');
    showToast({ type: 'info', text1: t('taskCenter.newbie.claimedHint'), text2 });
  };
  // Gives the action the look of a primary button when a press can win something; otherwise it
  // stays tonal.
  const isShining = canOpen || canClaim;
  return (
    <Tappable
      disabled={claiming.isRunning}
      aria-busy={claiming.isRunning}
      onPress={pressChest}
      style={[common.card, styles.card, { backgroundColor: v9.gold }]}
    >
      <ChestDrawing width={92} isOpen={canOpen} />
      <View style={styles.texts}>
        <Text style={common.sectionTitle}>{t('taskCenter.home.newbieChest')}</Text>
        <Text style={[common.subText, { color: v9.textTitle }]}>
          {t('taskCenter.home.progressHint', { total: items.length })}
        </Text>
        <View style={styles.bar}>
          {items.map(({ itemCode }, at) => (
            <View
              key={itemCode}
              style={[styles.part, { backgroundColor: at < done ? v9.brand : v9.bgCard }]}
            />
          ))}
        </View>
        <View
          style={[common.btnTonalSm, styles.action, isShining && { backgroundColor: v9.brand }]}
        >
          <Text style={[common.btnTonalSmText, isShining && common.btnPrimaryText, styles.word]}>
            {t(claiming.isRunning ? 'loading.text' : chestActionText(newbie))}
          </Text>
        </View>
      </View>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  texts: { flex: 1, gap: 6 },
  bar: { flexDirection: 'row', gap: 4 },
  part: { flex: 1, height: 6, borderRadius: 3 },
  action: { alignSelf: 'flex-start', marginTop: 2 },
  word: { ...typography.base },
});
