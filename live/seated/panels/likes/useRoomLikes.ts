import { useEffect, useMemo, useState } from 'react';
import { useLikeState } from '@/live/seated/stores/likeState';
import { useLoginState } from '@/live/seated/stores/loginState';
import { runLiveOperation } from '@/live/seated/stores/runLiveOperation';
import { createHearts } from './hearts';
import { createLikeBatches } from './likeBatches';

export interface RoomLikes {
  count: number;
  /** Adds a like, for a tap on the heart or a double tap on the picture. */
  triggerLike(): void;
  /** Sends waiting likes. To be called before leaving the room, which takes none afterwards. */
  flushLikes(): void;
  /** For `LiveLikeBurst`, which draws them; a host shows it without the button. */
  onHeart(listener: () => void): () => void;
}

export function useRoomLikes(liveID: string): RoomLikes {
  const { totalLikeCount, sendLike, addLikeListener } = useLikeState(liveID);
  const ownID = useLoginState().loginUserInfo?.userID;
  const [hearts] = useState(createHearts);
  const batches = useMemo(
    () =>
      createLikeBatches({
        send: (count) => runLiveOperation(sendLike, { liveID, count }),
        onSent: hearts.burst,
      }),
    [liveID, sendLike, hearts],
  );
  useEffect(() => batches.flush, [batches]);
  useEffect(
    () =>
      addLikeListener('onReceiveLikesMessage', ({ sender }) => {
        // The user's own likes have already shown their hearts.
        if (sender.userID !== ownID) hearts.burst();
      }),
    [addLikeListener, ownID, hearts],
  );
  return {
    count: totalLikeCount,
    triggerLike: batches.like,
    flushLikes: batches.flush,
    onHeart: hearts.onHeart,
  };
}
