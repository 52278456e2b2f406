import { useState } from 'react';
import { sendLiveChatMessage } from '@/live/cards/sendShareCard';
import { buildLiveCardPayload, type LiveCardPayload } from '@/live/cards/shareCards';
import { createIdempotentCall } from '@/foundation/api/idempotentCall';
import { publishPost } from '@/foundation/api/social/publishing';
import { t } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { alertFailure } from '@/foundation/ui/attempt';
import { useAction } from '@/foundation/ui/useAction';
import type { FriendRecord } from '@/platform/im/models/people';
import { friendlyLiveError } from '@/live/liveErrors';
import { ReplayFriendPickerModal } from './ReplayFriendPickerModal';
import { ReplayShareSheet, type ReplayShareChannel } from './ReplayShareSheet';

interface LiveSharingProps {
  live: Omit<LiveCardPayload, 'elemType'>;
  isOpen: boolean;
  onClose(): void;
}

/** The key of a post: shared again after a lost answer, it is posted once. */
const withIdempotencyKey = createIdempotentCall();

const alertMessage = (message: string) => showThemedAlert({ message });
const tellShareFailure = alertFailure((error) => friendlyLiveError(error, 'shareLiveFailed'));

/** The words of a post with the way into the live. */
const liveShareBody = (text: string, sessionId: string): string =>
  [text.trim(), sessionId.trim() && `vorna://live/${encodeURIComponent(sessionId.trim())}`]
    .filter(Boolean)
    .join('\n');

/** Shares a live with a friend or in a post. */
export function LiveSharing({ live, isOpen, onClose }: LiveSharingProps) {
  const [isPicking, setPicking] = useState(false);
  const post = useAction(async () => {
    const name = live.title || t('live.common.live');
    const words = liveShareBody(t('live.share.message', { name }), live.sessionId);
    await withIdempotencyKey(words, (key) =>
      publishPost(words, { visibility: 'public', idempotencyKey: key }),
    );
    alertMessage(t('live.replay.sharePosted'));
  }, tellShareFailure);
  const send = useAction(async ({ userID }: FriendRecord) => {
    await sendLiveChatMessage({ toUserId: userID, payload: buildLiveCardPayload(live) });
    setPicking(false);
    alertMessage(t('live.replay.shareSent'));
  }, tellShareFailure);
  const shareLiveToChannel = (channel: ReplayShareChannel) => {
    onClose();
    if (channel === 'friend') setPicking(true);
    else void post.run();
  };
  return (
    <>
      <ReplayShareSheet visible={isOpen} onClose={onClose} onShareChannel={shareLiveToChannel} />
      <ReplayFriendPickerModal
        visible={isPicking}
        sending={send.isRunning}
        onClose={() => setPicking(false)}
        onPick={(friend) => void send.run(friend)}
      />
    </>
  );
}
