/*
 * Reads the gift animations from disk and compares how long they play with what the gifts cost.
 */
import { readFileSync } from 'node:fs';
import { inflateSync } from 'node:zlib';
import { expect, it } from 'vitest';
import { OFFERED_GIFTS } from '@/local/live/seated/offeredGifts';
import { readAnimation } from '@/platform/animations/readAnimation';

function secondsOf(gift: string): number {
  const file = readFileSync(`public/pictures/gifts/${gift}.svga`);
  const { frames, fps } = readAnimation(new Uint8Array(inflateSync(file)));
  return frames / fps;
}

it('of the gifts that play, a dearer one plays longer, and the dearest of all is among them', () => {
  const byPrice = OFFERED_GIFTS.flatMap(({ gifts }) => gifts).sort((a, b) => a.coins - b.coins);
  const lengths = byPrice.filter(({ isAnimated }) => isAnimated).map(({ id }) => secondsOf(id));
  expect(byPrice.at(-1)?.isAnimated).toBe(true);
  // The set drops equal lengths, so 1, 2, 2 fails against 1, 2 just as 2, 1 fails against 1, 2.
  expect(lengths).toEqual([...new Set(lengths)].sort((a, b) => a - b));
});
