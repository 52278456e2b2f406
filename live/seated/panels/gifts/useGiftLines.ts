import { useTexts } from '@/foundation/i18n/texts';
import { appendLocalTip } from '../../stores/barrageState';
import type { LiveInfo } from '../../stores/records';
import { nameOf } from '../nameOf';
import { useReceivedGifts } from './useReceivedGifts';

/** Writes among the lines of a room what its host is given. */
export function useGiftLines({ liveID, liveOwner: host }: LiveInfo, ownID?: string): void {
  const t = useTexts();
  useReceivedGifts(liveID, ({ gift, sender, count }) => {
    const receiver = host.userID === ownID ? t('seated.gift.me') : nameOf(host);
    const message = {
      messageID: `gift_${Date.now()}_${Math.random().toString(36).slice(2)}`,
      sequence: 0,
      sender,
      textContent: t('seated.gift.to', { gift: gift.name, count, receiver }),
    };
    void appendLocalTip({ liveID, message });
  });
}
