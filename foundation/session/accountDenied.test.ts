import { beforeEach, expect, it, vi } from 'vitest';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import type { ThemedAlertRequest } from '@/foundation/ui/alerts/alertQueue';
import { registerThemedAlertEmitter } from '@/foundation/ui/alerts/alerts';
import { registerPenaltyLookup, showAccountStatusDeniedAlert } from './accountDenied';

const shown: ThemedAlertRequest[] = [];
const done: string[] = [];
const onConfirm = () => void done.push('login');

beforeEach(() => {
  shown.length = 0;
  done.length = 0;
  registerThemedAlertEmitter((request) => shown.push(request));
  registerPenaltyLookup(async () => ({ penalty: 'Muted for 3 days', reason: 'Spam' }));
});

const press = (text: string) =>
  shown[0]?.buttons?.find((button) => button.text === text)?.onPress?.();
const settled = () => new Promise((resolve) => setTimeout(resolve, 0));

it('offers help alone to whoever can’t appeal', async () => {
  showAccountStatusDeniedAlert({ onConfirm });
  await settled();
  expect(shown.map(({ buttons }) => buttons?.map(({ text }) => text))).toEqual([
    ['Contact support', 'Got it'],
  ]);
  press('Got it');
  expect(done).toEqual(['login']);
});

it('adds the penalty between its two sentences, unless it was answered before', async () => {
  showAccountStatusDeniedAlert({ appealToken: 'appeal' });
  await settled();
  const lines = shown[1]?.message?.split('\n');
  expect(lines).toHaveLength(3);
  expect(lines?.[1]).toBe('Penalty: Muted for 3 days, reason: Spam');
  expect(shown[1]?.replaces).toBe(shown[0]);

  shown.length = 0;
  showAccountStatusDeniedAlert({ appealToken: 'appeal' });
  press('Got it');
  await settled();
  expect(shown).toHaveLength(1);
});

it('opens the appeal above the sign-in page, not above what the user has lost', () => {
  vi.spyOn(navigationRef, 'isReady').mockReturnValue(true);
  vi.spyOn(navigationRef, 'navigate').mockImplementation((...to) => void done.push(String(to[0])));
  showAccountStatusDeniedAlert({ appealToken: 'appeal', onConfirm });
  press('Appeal');
  expect(done).toEqual(['login', 'AccountAppeal']);
});
