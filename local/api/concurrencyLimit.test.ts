/*
 * Checks the limit by noting in which order work begins: how many run at once, that a failure
 * passes its place on, and that callers take turns.
 */
import { expect, it } from 'vitest';
import { createConcurrencyLimit } from './concurrencyLimit';

it('lets two run at once, the others in their order, also behind one that fails', async () => {
  const atOnce = createConcurrencyLimit(2);
  const began: number[] = [];
  let running = 0;
  let most = 0;
  const all = [0, 1, 2, 3, 4].map((at) =>
    atOnce(async () => {
      began.push(at);
      most = Math.max(most, (running += 1));
      // Without this pause each work would end before the next begins, and `most` could not show
      // an overlap.
      await Promise.resolve();
      running -= 1;
      if (at < 2) throw new Error('refused');
      return at;
    }),
  );
  const ended = await Promise.allSettled(all);
  expect(ended.map(({ status }) => status === 'fulfilled')).toEqual([
    false,
    false,
    true,
    true,
    true,
  ]);
  expect([began, most]).toEqual([[0, 1, 2, 3, 4], 2]);
});

it('whoever asks once waits for one of somebody who asks a hundred times', async () => {
  const atOnce = createConcurrencyLimit(1);
  const began: string[] = [];
  const ask = (caller: string) => atOnce(async () => void began.push(caller), caller);
  const all = Array.from({ length: 100 }, () => ask('greedy'));
  await Promise.all([...all, ask('modest')]);
  // The first greedy work starts at once and 99 wait. As callers take turns, the modest one comes
  // after one or two of them, not after a hundred.
  expect(began.indexOf('modest')).toBeLessThan(3);
});
