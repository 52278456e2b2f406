import type { LiveGift } from '@/platform/liveRooms/records';

const PICTURE = /\.png(\?|$)/i;

/** What stands for a gift, and what plays for it; a gift may have but one file for both. */
export function giftFiles({ iconURL, resourceURL }: Pick<LiveGift, 'iconURL' | 'resourceURL'>) {
  const isPicture = PICTURE.test(resourceURL);
  return {
    icon: iconURL || (isPicture ? resourceURL : ''),
    animation: isPicture ? '' : resourceURL,
  };
}
