import { confirmedChange } from '@/foundation/api/confirmedChange';
import {
  getTaskCenterMultiplier,
  postTaskCenterCheckin,
  setTaskCenterMultiplier,
  taskCenterCheckinQuery,
} from '@/foundation/api/taskCenter/checkin';
import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { t } from '@/foundation/i18n/texts';
import { fetchFresh } from '@/foundation/query/queryClient';
import { forSameAccount } from '@/foundation/session/perAccount';
import { showToast } from '@/foundation/ui/toasts/toasts';

/** Turns the multiplier card off once it has counted, so that the next check-in doesn't use another one. */
const endMultiplier = () =>
  forSameAccount(() =>
    setTaskCenterMultiplier(false).then(
      () => true,
      () => false,
    ),
  );

/** Finds out whether a check-in was made whose answer was lost. */
async function findCheckin() {
  const { checkedInToday } = await fetchFresh(taskCenterCheckinQuery());
  if (!checkedInToday) return undefined;
  // The multiplier stays on until its check-in was confirmed.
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
