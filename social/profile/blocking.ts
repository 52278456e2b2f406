import { createUgcReport } from '@/foundation/api/reports';
import { whileRowWaits } from '@/foundation/chat/waitingRows';
import { t } from '@/foundation/i18n/texts';
import { nameOnceGone } from '@/foundation/navigation/whileOnPage';
import { blockUser, unblockUser } from '@/foundation/people/blocklist';
import { beforeSignOut } from '@/foundation/session/beforeSignOut';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { explainFailure, succeeds } from '@/foundation/ui/attempt';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { TYPES } from '@/platform/im/constants';
import type { PersonProfile } from './personProfile';

export const blockingRow = (userID: string) => `block ${userID}`;

type Peer = Pick<PersonProfile, 'userID' | 'name'>;

async function blockPeer({ userID, name }: Peer, onBlockSuccess?: () => void): Promise<void> {
  const whom = nameOnceGone(name);
  const failure = explainFailure('chatMoreAlerts.blockFailed', undefined, whom);
  const block = () => beforeSignOut(() => blockUser(userID), 'privacy.notSaved');
  if (!(await succeeds(block, failure))) return;
  showToast({ type: 'success', text1: t('chatMoreAlerts.blockSuccess'), text2: whom() });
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

export function confirmBlockPeer(peer: Peer, onBlockSuccess?: () => void): void {
  showThemedAlert({
    title: `${t('chatMore.blockFriend')} ${peer.name}`,
    message: t('chatMoreAlerts.blockConfirm'),
    buttons: [
      { text: t('common.cancel'), style: 'cancel' },
      {
        text: t('chatMore.blockFriend'),
        style: 'destructive',
        onPress: () =>
          void whileRowWaits(blockingRow(peer.userID), () => blockPeer(peer, onBlockSuccess)),
      },
    ],
  });
}

export const unblockPeer = ({ userID, name }: Peer): Promise<void> =>
  whileRowWaits(blockingRow(userID), async () => {
    const whom = nameOnceGone(name);
    const failure = explainFailure('chatMoreAlerts.unblockFailed', undefined, whom);
    if (!(await succeeds(() => unblockUser(userID), failure))) return;
    showToast({ type: 'success', text1: t('chatMoreAlerts.unblockSuccess'), text2: whom() });
  });
