import { beforeEach, expect, it } from 'vitest';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { notifySessionObservers } from '@/foundation/session/sessionObservers';
import { registerThemedAlertEmitter } from '@/foundation/ui/alerts/alerts';
import { finishPrivacyChanges, savePrivacyChange } from './privacyChanges';

const shown: string[] = [];
const saved: string[] = [];
const settled = () => new Promise((resolve) => setTimeout(resolve, 0));

function enter(userId: string | null) {
  currentAuthRef.current = userId ? ({ im: { userId } } as AuthData) : null;
  notifySessionObservers(currentAuthRef.current, 'changed');
}

beforeEach(() => {
  enter(null);
  enter('maya');
  shown.length = saved.length = 0;
  registerThemedAlertEmitter(({ message = '' }) => shown.push(message));
});

const UNSAVED = expect.stringMatching(/^Your last privacy change may not have been saved/);

it.each<[string, (answer: Promise<void>) => Promise<void>, string[], unknown[]]>([
  ['is taken', (answer) => answer, ['maya: closed', 'maya: hidden'], []],
  ['is refused', () => Promise.reject(new Error('no')), ['maya: hidden'], [UNSAVED]],
])('what waits at the log-out is sent before it, and %s', async (_how, answer, done, told) => {
  const change = (what: string, ask = settled) =>
    savePrivacyChange('rules', async () => {
      await ask();
      saved.push(`${currentAuthRef.current?.im.userId}: ${what}`);
    });
  void change('closed', () => answer(settled() as Promise<void>));
  void change('hidden');
  await finishPrivacyChanges();
  enter(null);
  await settled();
  expect([saved, shown]).toEqual([done, told]);
});

it('what comes too late is told to its owner, and never done for the next one', async () => {
  let answer = () => {};
  void savePrivacyChange('rules', () => new Promise((resolve) => (answer = resolve)));
  void savePrivacyChange('rules', async () => void saved.push('hidden'));
  enter(null);
  enter('leo');
  answer();
  await settled();
  expect([saved, shown]).toEqual([[], [UNSAVED]]);
});
