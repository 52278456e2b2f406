import { useState } from 'react';
import { t } from '@/foundation/i18n/texts';
import { copyText } from '@/foundation/ui/toasts/copyText';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction } from '@/foundation/ui/useAction';
import type { FriendRecord } from '@/platform/im/models/people';
import { friendlyLiveError } from '../liveErrors';
import { ReplayFriendPickerModal } from '../sharing/ReplayFriendPickerModal';
import { ReplayShareSheet, type ReplayShareChannel } from '../sharing/ReplayShareSheet';
import { shareReplayToSquare, getReplayShareUrl, shareReplayToFriend } from './shareReplay';
import type { ShownReplay } from './shownReplay';

interface ReplaySharingProps {
  replay: ShownReplay;
  isOpen: boolean;
  onClose(): void;
}

const FAILED = 'live.error.shareFailed';
const toastFailure = (kind: 'shareFailed' | 'shareLinkFailed') => (error: unknown) =>
  showToast({ type: 'error', text1: friendlyLiveError(error, kind) });

/** To a friend, to everybody, or as a link. */
export function ReplaySharing({ replay, isOpen, onClose }: ReplaySharingProps) {
  const [isPicking, setPicking] = useState(false);
  const post = useAction(shareReplayToSquare, FAILED, toastFailure('shareFailed'));
  const send = useAction(
    async ({ userID }: FriendRecord) => {
      await shareReplayToFriend(replay, userID);
      setPicking(false);
      showToast({ type: 'success', text1: t('live.replay.shareSent') });
    },
    FAILED,
    toastFailure('shareFailed'),
  );
  const copy = useAction(
    async () => copyText(await getReplayShareUrl(replay), t('live.replay.linkCopied')),
    FAILED,
    toastFailure('shareLinkFailed'),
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
