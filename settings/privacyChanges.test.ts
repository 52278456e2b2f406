import { expect, it, vi } from 'vitest';
import { registerThemedAlertEmitter } from '@/foundation/ui/alerts/alerts';
import { enterAs } from '@/tests/enterAs';
import { savePrivacyChange } from './privacyChanges';

it('a change that waits its turn is never made for the next one, nor keeps theirs waiting', async () => {
  const saved: string[] = [];
  const told = vi.fn();
  registerThemedAlertEmitter(told);
  const save = (what: string) => savePrivacyChange('rules', async () => void saved.push(what));
  let answer = () => {};
  enterAs('maya');
  const slow = savePrivacyChange('rules', () => new Promise((resolve) => (answer = resolve)));
  const waiting = save('hers');
  enterAs('leo');
  await save('his');
  answer();
  await Promise.all([slow, waiting]);
  expect(saved).toEqual(['his']);
  expect(told).toHaveBeenCalledOnce();
});
