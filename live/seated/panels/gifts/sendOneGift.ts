import { errorText } from '@/foundation/errors/errorText';
import { t } from '@/foundation/i18n/texts';
import { attempt, toastFailure } from '@/foundation/ui/attempt';
import { sendGift } from '@/live/seated/stores/giftState';
import { runLiveOperation } from '@/live/seated/stores/runLiveOperation';
import type { LiveGift } from '@/platform/liveRooms/records';

/** Sends a gift and shows a failure; a success shows by the gift itself. */
export async function sendOneGift(liveID: string, { giftID }: LiveGift): Promise<void> {
  await attempt(
    () => runLiveOperation(sendGift, { liveID, giftID, count: 1 }),
    toastFailure((failure) =>
      t('seated.gift.failed', { error: errorText(failure, 'seated.toast.operationFailed') }),
    ),
  );
}
