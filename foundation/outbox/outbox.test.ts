import * as z from 'zod/mini';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AppError } from '@/foundation/errors/appError';
import { text } from '@/foundation/schemas/schemas';
import type { AuthData } from '@/foundation/session/session.types';
import { setAuth } from '@/foundation/session/sessionStore';
import { keyValue } from '@/platform/storage/keyValue';
import { createOutbox } from './outbox';

interface Post {
  key: string;
  words: string;
}

const signIn = (userId: string | null) =>
  setAuth(
    userId === null
      ? null
      : ({
          user: { id: userId, wallets: [] },
          im: { sdkAppId: 1, userId, userSig: 'sig' },
          accessToken: `${userId}’s`,
          loginMethod: 'email',
        } as unknown as AuthData),
  );

/** A service that takes what it gets, fails for a reason, or holds the answer back. */
const service = {
  asked: [] as string[],
  taken: [] as string[],
  fails: new Map<string, string>(),
  hold: () => {},
};
const refused: string[] = [];
let answer: Promise<void> | undefined;
const holdAnswers = () => {
  answer = new Promise((resolve) => {
    service.hold = () => {
      answer = undefined;
      resolve();
    };
  });
};

const outbox = createOutbox<Post>({
  record: 'vorna_untold_transfers',
  item: z.object({ key: text, words: text }),
  keyOf: ({ key }) => key,
  async send({ words }) {
    service.asked.push(words);
    await answer;
    const reason = service.fails.get(words);
    if (reason === 'unforeseen') throw new RangeError('unforeseen');
    if (reason) throw new AppError(reason);
    service.taken.push(words);
  },
  onRefused: ({ words }) => void refused.push(words),
});

const post = (words: string, key = words): Post => ({ key, words });
const kept = (userId = 'ann') => {
  const stored = localStorage.getItem(`vorna_untold_transfers:${userId}`) ?? '{"items":[]}';
  return (JSON.parse(stored) as { items: Post[] }).items.map(({ words }) => words);
};

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  service.asked.length = 0;
  service.taken.length = 0;
  service.fails.clear();
  refused.length = 0;
  signIn('ann');
});
afterEach(() => {
  signIn(null);
  vi.useRealTimers();
});

it('keeps what can’t go yet, lets the rest pass, and tries again until somebody has taken it', async () => {
  service.fails.set('a', 'offline').set('b', 'unforeseen').set('c', 'refused');
  for (const words of ['a', 'b', 'c', 'd']) await outbox.put(post(words));
  await outbox.send();
  expect([service.taken, refused, kept()]).toEqual([['d'], ['c'], ['a', 'b']]);

  service.fails.clear();
  await vi.advanceTimersByTimeAsync(300_000);
  expect([service.taken, kept()]).toEqual([['d', 'a', 'b'], []]);
});

it('sends what an earlier run of the app has left', async () => {
  localStorage.setItem('vorna_untold_transfers:ann', '{"items":[{"key":"a","words":"a"},7]}');
  signIn(null);
  signIn('ann');
  await vi.advanceTimersByTimeAsync(0);
  expect([service.taken, kept()]).toEqual([['a'], []]);
});

it('loses nothing that is put, or put anew, while it sends', async () => {
  holdAnswers();
  await outbox.put(post('first words', 'a'));
  await vi.waitFor(() => expect(service.asked).toEqual(['first words']));
  await outbox.put(post('better words', 'a'));
  await outbox.put(post('b'));
  service.hold();
  await outbox.send();
  expect([service.taken, kept()]).toEqual([['first words', 'better words', 'b'], []]);
});

it('sends nothing in somebody else’s name, and goes on when its owner is back', async () => {
  holdAnswers();
  service.fails.set('a', 'refused');
  await outbox.put(post('a'));
  await outbox.put(post('b'));
  signIn('bo');
  await outbox.put(post('bo’s'));
  service.hold();
  await vi.advanceTimersByTimeAsync(300_000);
  expect([service.taken, refused, kept()]).toEqual([['bo’s'], [], ['a', 'b']]);

  signIn('ann');
  await vi.advanceTimersByTimeAsync(0);
  expect([service.taken, refused, kept()]).toEqual([['bo’s', 'b'], ['a'], []]);
});

it('tells whoever puts something that it can’t be kept', async () => {
  const full = vi.spyOn(keyValue, 'setItem').mockRejectedValue(new Error('full'));
  await expect(outbox.put(post('a'))).rejects.toThrow('full');
  full.mockRestore();
  signIn(null);
  await expect(outbox.put(post('a'))).rejects.toThrow('signedOut');
});
