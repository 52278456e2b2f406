import { confirmedChange } from '@/foundation/api/confirmedChange';
import {
  getTaskCenterMultiplier,
  postTaskCenterCheckin,
  setTaskCenterMultiplier,
  taskCenterCheckinQuery,
} from '@/foundation/api/taskCenter/checkin';
import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { t } from '@/foundation/i18n/texts';
import { readAnew } from '@/foundation/query/queryClient';
import { showToast } from '@/foundation/ui/toasts/toasts';

/** The card has done its work: the next check-in must not take another one. */
const endMultiplier = () =>
  setTaskCenterMultiplier(false).then(
    () => true,
    () => false,
  );

/** What a check-in has given whose answer was lost. */
async function findCheckin() {
  const { checkedInToday } = await readAnew(taskCenterCheckinQuery());
  if (!checkedInToday) return undefined;
  // It is on until the check-in that it was for has been heard of.
  const { enabled } = await getTaskCenterMultiplier();
  return { alreadyCheckedIn: false, multiplierApplied: enabled };
}

/** Checks in for the server's day; true when that was new. */
export async function checkIn(): Promise<boolean> {
  const { alreadyCheckedIn, multiplierApplied } = await confirmedChange(
    postTaskCenterCheckin,
    findCheckin,
  );
  if (multiplierApplied && !(await endMultiplier())) {
    showToast({ type: 'error', text1: t('taskCenter.checkin.multiplierOffFailed') });
  } else if (alreadyCheckedIn) {
    showToast({ type: 'info', text1: t('taskCenter.checkin.done') });
  } else {
    showToast({ type: 'success', text1: t('taskCenter.checkin.successTitle') });
  }
  await refreshTaskCenter();
  return !alreadyCheckedIn;
}
