/*
 * Ties each sticker key to a picture bundled with the app and deals the 64 pictures into three
 * panel groups of 24, 16 and 24. Every import here is used once, under one key of one group. When
 * `stickers.ts` loads, it flattens the groups into a single map from key to picture, and
 * `stickerUrl` then turns the picture it finds into an address. A key that is listed in no group
 * is not an error: its address is built on the service instead. So these lists decide both what
 * the panel offers and which stickers are shown from the app's own files.
 */
import catAngry from '@/assets/stickers/cat-angry.png';
import catCry from '@/assets/stickers/cat-cry.png';
import catGrin from '@/assets/stickers/cat-grin.png';
import catKiss from '@/assets/stickers/cat-kiss.png';
import catLol from '@/assets/stickers/cat-lol.png';
import catLove from '@/assets/stickers/cat-love.png';
import catSmirk from '@/assets/stickers/cat-smirk.png';
import catWow from '@/assets/stickers/cat-wow.png';
import handCall from '@/assets/stickers/hand-call.png';
import handClap from '@/assets/stickers/hand-clap.png';
import handDeal from '@/assets/stickers/hand-deal.png';
import handDislike from '@/assets/stickers/hand-dislike.png';
import handFist from '@/assets/stickers/hand-fist.png';
import handHeart from '@/assets/stickers/hand-heart.png';
import handLike from '@/assets/stickers/hand-like.png';
import handLuck from '@/assets/stickers/hand-luck.png';
import handOk from '@/assets/stickers/hand-ok.png';
import handStrong from '@/assets/stickers/hand-strong.png';
import handThanks from '@/assets/stickers/hand-thanks.png';
import handVictory from '@/assets/stickers/hand-victory.png';
import handWave from '@/assets/stickers/hand-wave.png';
import monkeyEars from '@/assets/stickers/monkey-ears.png';
import monkeyEyes from '@/assets/stickers/monkey-eyes.png';
import monkeyMouth from '@/assets/stickers/monkey-mouth.png';
import peepAngry from '@/assets/stickers/peep-angry.png';
import peepCool from '@/assets/stickers/peep-cool.png';
import peepHmm from '@/assets/stickers/peep-hmm.png';
import peepHuh from '@/assets/stickers/peep-huh.png';
import peepHum from '@/assets/stickers/peep-hum.png';
import peepListen from '@/assets/stickers/peep-listen.png';
import peepLol from '@/assets/stickers/peep-lol.png';
import peepLove from '@/assets/stickers/peep-love.png';
import peepScared from '@/assets/stickers/peep-scared.png';
import peepSleepy from '@/assets/stickers/peep-sleepy.png';
import peepSweet from '@/assets/stickers/peep-sweet.png';
import peepTired from '@/assets/stickers/peep-tired.png';
import peepWow from '@/assets/stickers/peep-wow.png';
import peepYay from '@/assets/stickers/peep-yay.png';
import peepYum from '@/assets/stickers/peep-yum.png';
import peepZen from '@/assets/stickers/peep-zen.png';
import voAngry from '@/assets/stickers/vo-angry.png';
import voCheer from '@/assets/stickers/vo-cheer.png';
import voCoffee from '@/assets/stickers/vo-coffee.png';
import voCry from '@/assets/stickers/vo-cry.png';
import voEat from '@/assets/stickers/vo-eat.png';
import voHello from '@/assets/stickers/vo-hello.png';
import voHug from '@/assets/stickers/vo-hug.png';
import voKiss from '@/assets/stickers/vo-kiss.png';
import voLike from '@/assets/stickers/vo-like.png';
import voLol from '@/assets/stickers/vo-lol.png';
import voLove from '@/assets/stickers/vo-love.png';
import voNo from '@/assets/stickers/vo-no.png';
import voPacket from '@/assets/stickers/vo-packet.png';
import voParty from '@/assets/stickers/vo-party.png';
import voPeek from '@/assets/stickers/vo-peek.png';
import voRun from '@/assets/stickers/vo-run.png';
import voShy from '@/assets/stickers/vo-shy.png';
import voSleep from '@/assets/stickers/vo-sleep.png';
import voSorry from '@/assets/stickers/vo-sorry.png';
import voSweat from '@/assets/stickers/vo-sweat.png';
import voThanks from '@/assets/stickers/vo-thanks.png';
import voThink from '@/assets/stickers/vo-think.png';
import voWork from '@/assets/stickers/vo-work.png';
import voWow from '@/assets/stickers/vo-wow.png';
import type { StickerName } from './stickerNames';

/**
 * One section of the panel. The ids count from 1 and are not positions in the list: the group at
 * position 0 has id 1. Because the id travels with a sent sticker, a group that is moved should
 * keep its id, or new messages carry another `index` than earlier ones for the same sticker. The
 * lookup in `stickers.ts` goes by key alone and ignores the id, so a key may stand in one group
 * only; if it stood in two, the picture of the later group would win for both.
 */
export interface StickerGroup {
  /** Goes with a sent sticker as its `index`. */
  id: number;
  /**
   * From sticker key to the module number of the bundled picture, which becomes an address only
   * through `Asset.fromModule`. `Partial` lets a group list just its own stickers: 'vo-hello'
   * gives a number in group 1 and undefined in group 2. The compiler refuses a key that is no
   * `StickerName`, but it doesn't report a name that is in no group, so a forgotten entry shows up
   * only as a sticker that is fetched from the service. The keys keep the order in which they are
   * written.
   */
  pictures: Readonly<Partial<Record<StickerName, number>>>;
}

/** The stickers that come with the app, in the order of the panel. */
export const STICKER_GROUPS: readonly StickerGroup[] = [
  {
    id: 1,
    pictures: {
      'vo-hello': voHello,
      'vo-like': voLike,
      'vo-love': voLove,
      'vo-lol': voLol,
      'vo-cry': voCry,
      'vo-angry': voAngry,
      'vo-wow': voWow,
      'vo-shy': voShy,
      'vo-kiss': voKiss,
      'vo-hug': voHug,
      'vo-thanks': voThanks,
      'vo-sorry': voSorry,
      'vo-party': voParty,
      'vo-packet': voPacket,
      'vo-cheer': voCheer,
      'vo-coffee': voCoffee,
      'vo-work': voWork,
      'vo-think': voThink,
      'vo-sweat': voSweat,
      'vo-no': voNo,
      'vo-peek': voPeek,
      'vo-sleep': voSleep,
      'vo-run': voRun,
      'vo-eat': voEat,
    },
  },
  {
    id: 2,
    pictures: {
      'peep-lol': peepLol,
      'peep-love': peepLove,
      'peep-yay': peepYay,
      'peep-wow': peepWow,
      'peep-cool': peepCool,
      'peep-sweet': peepSweet,
      'peep-hum': peepHum,
      'peep-zen': peepZen,
      'peep-yum': peepYum,
      'peep-listen': peepListen,
      'peep-hmm': peepHmm,
      'peep-huh': peepHuh,
      'peep-tired': peepTired,
      'peep-sleepy': peepSleepy,
      'peep-scared': peepScared,
      'peep-angry': peepAngry,
    },
  },
  {
    id: 3,
    pictures: {
      'cat-grin': catGrin,
      'cat-lol': catLol,
      'cat-love': catLove,
      'cat-kiss': catKiss,
      'cat-smirk': catSmirk,
      'cat-cry': catCry,
      'cat-wow': catWow,
      'cat-angry': catAngry,
      'monkey-eyes': monkeyEyes,
      'monkey-ears': monkeyEars,
      'monkey-mouth': monkeyMouth,
      'hand-heart': handHeart,
      'hand-like': handLike,
      'hand-clap': handClap,
      'hand-thanks': handThanks,
      'hand-deal': handDeal,
      'hand-wave': handWave,
      'hand-ok': handOk,
      'hand-strong': handStrong,
      'hand-fist': handFist,
      'hand-victory': handVictory,
      'hand-luck': handLuck,
      'hand-call': handCall,
      'hand-dislike': handDislike,
    },
  },
];
