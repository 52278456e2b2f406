import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { hasValidAccessCode, isTitleTooLong, noLiveSettings } from './beforeLive/liveSettings';
import { offeredRooms } from './hosts/offeredRooms';
import { createLikeBatches } from './likes/likeBatches';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('sends the first like at once and those of the next seconds together', async () => {
  const send = vi.fn(async (_count: number) => {});
  const onSent = vi.fn();
  const likes = createLikeBatches({ send, onSent });
  const tap = async (afterMs: number) => {
    await vi.advanceTimersByTimeAsync(afterMs);
    likes.like();
  };
  await tap(0);
  await tap(50);
  for (const wait of [950, 1000, 1000]) await tap(wait);
  expect(send.mock.calls).toEqual([[1]]);
  await vi.advanceTimersByTimeAsync(3000);
  expect(send.mock.calls).toEqual([[1], [3]]);
  expect(onSent).toHaveBeenCalledTimes(2);

  send.mockRejectedValueOnce(new Error('offline'));
  await tap(6000);
  await tap(200);
  await tap(200);
  likes.flush();
  expect(send.mock.calls.slice(2)).toEqual([[1], [1], [1]]);
  expect(onSent).toHaveBeenCalledTimes(4);
});

it.each([
  ['x'.repeat(50), false],
  ['直'.repeat(33), false],
  ['直'.repeat(34), true],
  ['😀'.repeat(25), false],
])('the title %s is too long: %s', (title, isTooLong) =>
  expect(isTitleTooLong(title)).toBe(isTooLong),
);

it.each([
  [{ isPrivate: false, accessCode: '' }, true],
  [{ isPrivate: true, accessCode: ' abc ' }, false],
  [{ isPrivate: true, accessCode: 'abcd' }, true],
])('with %j a live can begin: %s', (settings, canBegin) =>
  expect(hasValidAccessCode({ ...noLiveSettings, ...settings })).toBe(canBegin),
);

it('offers neither one’s own room nor those that are linked', () => {
  const room = (liveID: string) => ({ liveID, liveOwner: { userID: `of ${liveID}` } }) as never;
  const linked = [{ liveID: 'milk' }] as never;
  expect(offeredRooms(['tea', 'milk', 'juice'].map(room), 'of tea', linked)).toEqual([
    room('juice'),
  ]);
});
