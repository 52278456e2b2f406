import {
  postTaskCenterCheckin,
  setTaskCenterMultiplier,
} from '@/foundation/api/taskCenter/checkin';
import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { t } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';

/** The card has done its work: the next check-in must not take another one. */
const endMultiplier = () =>
  setTaskCenterMultiplier(false).then(
    () => true,
    () => false,
  );

/** Checks in for the server's day; true when that was new. */
export async function checkIn(): Promise<boolean> {
  const { alreadyCheckedIn, multiplierApplied } = await postTaskCenterCheckin();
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
