import { useEffect, useEffectEvent } from 'react';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { StoreName } from '@/platform/im/constants';
import { useGiftState, type ReceivedGift } from '@/live/seated/stores/giftState';

/** Calls `onGift` for every gift in the room but those of blocked people. */
export function useReceivedGifts(liveID: string, onGift: (received: ReceivedGift) => void): void {
  const { addGiftListener } = useGiftState(liveID);
  const blocked = useEngineData(StoreName.FRIEND, 'blacklist');
  const take = useEffectEvent((received: ReceivedGift) => {
    if (!blocked.includes(received.sender.userID)) onGift(received);
  });
  useEffect(
    () => addGiftListener('onReceiveGift', (received) => take(received)),
    [addGiftListener],
  );
}
