import { beforeEach, expect, it } from 'vitest';
import { currentAuthRef } from './currentAuthRef';
import { createAccountStore, forSameAccount } from './perAccount';
import type { AuthData } from './session.types';
import { notifySessionObservers } from './sessionObservers';

function enter(userId: string | null) {
  currentAuthRef.current = userId ? ({ im: { userId } } as AuthData) : null;
  notifySessionObservers(currentAuthRef.current, 'changed');
}

beforeEach(() => enter('maya'));

it.each<[string, () => void, string]>([
  ['stays', () => enter('maya'), 'asked'],
  ['has signed out', () => enter(null), 'signedOut'],
  ['has made room for another', () => enter('leo'), 'signedOut'],
  ['has signed out and in again', () => [null, 'maya'].forEach(enter), 'signedOut'],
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
  enter('maya');
  expect(open.get()).toBe('a letter');
  enter(null);
  enter('leo');
  expect(open.get()).toBeNull();
});
