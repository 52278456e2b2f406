import type { LiveGift } from '@/platform/liveRooms/records';

const PICTURE = /\.png(\?|$)/i;

/** The icon of a gift and its animation; some gifts have one file for both. */
export function giftFiles({ iconURL, resourceURL }: Pick<LiveGift, 'iconURL' | 'resourceURL'>) {
  const isPicture = PICTURE.test(resourceURL);
  return {
    icon: iconURL || (isPicture ? resourceURL : ''),
    animation: isPicture ? '' : resourceURL,
  };
}
