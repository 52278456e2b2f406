import type { Language } from './liveRoomsSocket';

interface OfferedGift {
  /** Also the name of its picture in `public/pictures/gifts/`. */
  id: string;
  names: Record<Language, string>;
  coins: number;
  /** Whether it has an animation, in a file of the same name. */
  isAnimated?: boolean;
}

const gift = (id: string, en: string, zh: string, coins: number): OfferedGift => ({
  id,
  names: { en, zh },
  coins,
});
const animated = (one: OfferedGift): OfferedGift => ({ ...one, isAnimated: true });

/** The gifts that viewers can give a host, by category. */
export const OFFERED_GIFTS = [
  {
    id: 'small',
    names: { en: 'Small joys', zh: '小心意' },
    gifts: [
      gift('candy', 'Candy', '糖果', 1),
      gift('rose', 'Rose', '玫瑰', 5),
      gift('coffee', 'Coffee', '咖啡', 10),
      gift('star', 'Star', '星星', 20),
      gift('cake', 'Cake', '蛋糕', 50),
      gift('balloon', 'Balloon', '气球', 66),
    ],
  },
  {
    id: 'grand',
    names: { en: 'Grand gestures', zh: '大礼物' },
    gifts: [
      animated(gift('heart', 'Big heart', '大爱心', 99)),
      gift('lantern', 'Lantern', '灯笼', 128),
      gift('kite', 'Kite', '风筝', 188),
      gift('crown', 'Crown', '皇冠', 388),
      animated(gift('boat', 'Sailboat', '帆船', 520)),
      animated(gift('rocket', 'Rocket', '火箭', 999)),
    ],
  },
] as const;
