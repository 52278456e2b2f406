import { expect, it } from 'vitest';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { notifySessionObservers } from '@/foundation/session/sessionObservers';
import { savePrivacyChange } from './privacyChanges';

function enter(userId: string) {
  currentAuthRef.current = { im: { userId } } as AuthData;
  notifySessionObservers(currentAuthRef.current, 'changed');
}

it('a change that waits its turn is never made for the next one, nor keeps theirs waiting', async () => {
  const saved: string[] = [];
  const save = (what: string) => savePrivacyChange('rules', async () => void saved.push(what));
  let answer = () => {};
  enter('maya');
  const slow = savePrivacyChange('rules', () => new Promise((resolve) => (answer = resolve)));
  const waiting = save('hers');
  enter('leo');
  await save('his');
  answer();
  await Promise.all([slow, waiting]);
  expect(saved).toEqual(['his']);
});
