import { createUgcReport } from '@/foundation/api/reports';
import { whileRowWaits } from '@/foundation/chat/waitingRows';
import { errorDetail } from '@/foundation/errors/errorText';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { blockUser, unblockUser } from '@/foundation/people/blocklist';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { TYPES } from '@/platform/im/constants';
import type { PersonProfile } from './personProfile';

export const blockingRow = (userID: string) => `block ${userID}`;

const tellFailure = (text: PlainTextKey, error: unknown) =>
  showThemedAlert({ message: [t(text), errorDetail(error)].filter(Boolean).join('\n') });

async function blockPeer(userID: string, onBlockSuccess?: () => void): Promise<void> {
  try {
    await blockUser(userID);
    showToast({ type: 'success', text1: t('chatMoreAlerts.blockSuccess') });
    onBlockSuccess?.();
  } catch (error) {
    return tellFailure('chatMoreAlerts.blockFailed', error);
  }
  // Those who look after Vorna learn whom many people block; the block stands without it.
  createUgcReport({
    targetImUserId: userID,
    reason: 'other',
    source: 'block',
    conversationId: TYPES.CONV_C2C + userID,
    detail: 'user_block',
  }).catch((error: unknown) => console.warn('[ChatMorePanel] silent block report failed', error));
}

export function confirmBlockPeer(
  { userID, name }: Pick<PersonProfile, 'userID' | 'name'>,
  onBlockSuccess?: () => void,
): void {
  showThemedAlert({
    title: `${t('chatMore.blockFriend')} ${name}`,
    message: t('chatMoreAlerts.blockConfirm'),
    buttons: [
      { text: t('common.cancel'), style: 'cancel' },
      {
        text: t('chatMore.blockFriend'),
        style: 'destructive',
        onPress: () =>
          void whileRowWaits(blockingRow(userID), () => blockPeer(userID, onBlockSuccess)),
      },
    ],
  });
}

export const unblockPeer = (userID: string): Promise<void> =>
  whileRowWaits(blockingRow(userID), async () => {
    try {
      await unblockUser(userID);
      showToast({ type: 'success', text1: t('chatMoreAlerts.unblockSuccess') });
    } catch (error) {
      tellFailure('chatMoreAlerts.unblockFailed', error);
    }
  });
