import { createUgcReport } from '@/foundation/api/reports';
import { whileRowWaits } from '@/foundation/chat/waitingRows';
import { t } from '@/foundation/i18n/texts';
import { blockUser, unblockUser } from '@/foundation/people/blocklist';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { explainFailure, succeeds } from '@/foundation/ui/attempt';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { TYPES } from '@/platform/im/constants';
import type { PersonProfile } from './personProfile';

export const blockingRow = (userID: string) => `block ${userID}`;

async function blockPeer(userID: string, onBlockSuccess?: () => void): Promise<void> {
  const failure = explainFailure('chatMoreAlerts.blockFailed');
  if (!(await succeeds(() => blockUser(userID), failure))) return;
  showToast({ type: 'success', text1: t('chatMoreAlerts.blockSuccess') });
  onBlockSuccess?.();
  // Tells moderation about the block; if that fails, the block stays.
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
    const failure = explainFailure('chatMoreAlerts.unblockFailed');
    if (!(await succeeds(() => unblockUser(userID), failure))) return;
    showToast({ type: 'success', text1: t('chatMoreAlerts.unblockSuccess') });
  });
