import { beforeEach, expect, it } from 'vitest';
import { registerThemedAlertEmitter } from '@/foundation/ui/alerts/alerts';
import { enterAs } from '@/tests/enterAs';
import { beforeSignOut, finishBeforeSignOut } from './beforeSignOut';

const shown: string[] = [];
const settled = () => new Promise((resolve) => setTimeout(resolve, 0));

beforeEach(() => {
  enterAs(null);
  enterAs('maya');
  shown.length = 0;
  registerThemedAlertEmitter(({ message = '' }) => shown.push(message));
});

const LOST = [expect.stringMatching(/^Your last privacy change may not have been saved/)];
const never = () => new Promise<never>(() => undefined);

it.each<[string, () => Promise<unknown>, number, unknown[]]>([
  ['is done in time', settled, 1000, []],
  ['is refused', () => settled().then(() => Promise.reject(new Error('no'))), 1000, LOST],
  ['takes too long', never, 10, LOST],
  ['is cut off, as by a forced end', settled, 0, LOST],
])('who leaves hears of it afterwards unless what they began %s', async (_how, work, ms, told) => {
  // Its caller has told of this one by then.
  await beforeSignOut(() => Promise.reject(new Error('no')), 'appeal.notSent').catch(settled);
  void beforeSignOut(work, 'privacy.notSaved').catch(() => undefined);
  await finishBeforeSignOut(ms);
  expect(shown).toEqual([]);
  enterAs(null);
  await settled();
  expect(shown).toEqual(told);
});
