import { useState } from 'react';
import { t } from '@/foundation/i18n/texts';
import { copyText } from '@/foundation/ui/toasts/copyText';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { toastFailure } from '@/foundation/ui/attempt';
import { useAction } from '@/foundation/ui/useAction';
import type { FriendRecord } from '@/platform/im/models/people';
import { friendlyLiveError } from '@/live/liveErrors';
import { ReplayFriendPickerModal } from '@/live/sharing/ReplayFriendPickerModal';
import { ReplayShareSheet, type ReplayShareChannel } from '@/live/sharing/ReplayShareSheet';
import { shareReplayToSquare, getReplayShareUrl, shareReplayToFriend } from './shareReplay';
import type { ShownReplay } from './shownReplay';

interface ReplaySharingProps {
  replay: ShownReplay;
  isOpen: boolean;
  onClose(): void;
}

const tellShareFailure = toastFailure((error) => friendlyLiveError(error, 'shareFailed'));
const tellLinkFailure = toastFailure((error) => friendlyLiveError(error, 'shareLinkFailed'));

/** Shares a replay with a friend, in a post or as a link. */
export function ReplaySharing({ replay, isOpen, onClose }: ReplaySharingProps) {
  const [isPicking, setPicking] = useState(false);
  const post = useAction(shareReplayToSquare, tellShareFailure);
  const send = useAction(async ({ userID }: FriendRecord) => {
    await shareReplayToFriend(replay, userID);
    setPicking(false);
    showToast({ type: 'success', text1: t('live.replay.shareSent') });
  }, tellShareFailure);
  const copy = useAction(
    async () => copyText(await getReplayShareUrl(replay), t('live.replay.linkCopied')),
    tellLinkFailure,
  );
  const handleShareChannel = async (channel: ReplayShareChannel) => {
    onClose();
    if (channel === 'friend') return setPicking(true);
    const isPosted = await post.run(replay);
    if (isPosted) showToast({ type: 'success', text1: t('live.replay.sharePosted') });
  };
  return (
    <>
      <ReplayShareSheet
        visible={isOpen}
        onClose={onClose}
        onShareChannel={(channel) => void handleShareChannel(channel)}
        onCopyLink={() => {
          onClose();
          void copy.run();
        }}
      />
      <ReplayFriendPickerModal
        visible={isPicking}
        sending={send.isRunning}
        onClose={() => setPicking(false)}
        onPick={(friend) => void send.run(friend)}
      />
    </>
  );
}
