import { beforeEach, expect, it } from 'vitest';
import { enterAs } from '@/tests/enterAs';
import { createAccountStore, forSameAccount } from './perAccount';

beforeEach(() => enterAs('maya'));

it.each<[string, () => void, string]>([
  ['stays', () => enterAs('maya'), 'asked'],
  ['has signed out', () => enterAs(null), 'signedOut'],
  ['has made room for another', () => enterAs('leo'), 'signedOut'],
  ['has signed out and in again', () => [null, 'maya'].forEach(enterAs), 'signedOut'],
])('an answer to an account that %s', async (_what, change, expected) => {
  const answers = [Promise.resolve('asked'), Promise.reject(new Error('asked'))].map((answer) =>
    forSameAccount(() => answer).catch((error: Error) => error.message),
  );
  change();
  expect(await Promise.all(answers)).toEqual([expected, expected]);
});

it('what lies open for one account is not there for the next, also when nobody looked in between', () => {
  const open = createAccountStore<string | null>(null);
  open.set('a letter');
  enterAs('maya');
  expect(open.get()).toBe('a letter');
  enterAs(null);
  enterAs('leo');
  expect(open.get()).toBeNull();
});
