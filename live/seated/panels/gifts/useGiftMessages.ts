import { useTexts } from '@/foundation/i18n/texts';
import { appendLocalTip } from '@/live/seated/stores/barrageState';
import type { LiveInfo } from '@/platform/liveRooms/records';
import { liveUserName } from '@/live/seated/panels/liveUserName';
import { useReceivedGifts } from './useReceivedGifts';

/** Adds a line to the room's chat for each gift that its host receives. */
export function useGiftMessages({ liveID, liveOwner: host }: LiveInfo, ownID?: string): void {
  const t = useTexts();
  useReceivedGifts(liveID, ({ gift, sender, count }) => {
    const receiver = host.userID === ownID ? t('seated.gift.me') : liveUserName(host);
    const message = {
      messageID: `gift_${Date.now()}_${Math.random().toString(36).slice(2)}`,
      sequence: 0,
      sender,
      textContent: t('seated.gift.to', { gift: gift.name, count, receiver }),
    };
    void appendLocalTip({ liveID, message });
  });
}
