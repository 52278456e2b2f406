import { expect, it, vi } from 'vitest';
import { beforeSignOut } from '@/foundation/session/beforeSignOut';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { setTeardownSteps } from '@/foundation/session/teardown';
import { registerThemedAlertEmitter } from '@/foundation/ui/alerts/alerts';
import { enterAs } from '@/tests/enterAs';
import { signOut } from './signOut';

it('a log-out that still waits when its session ends by force leaves the next one alone', async () => {
  const teardown = vi.fn();
  const setAuth = vi.fn();
  setTeardownSteps({ im: async () => teardown });
  registerThemedAlertEmitter(() => undefined);
  enterAs('maya');
  let answer = () => {};
  const sending = beforeSignOut(
    () => new Promise<void>((resolve) => (answer = resolve)),
    'privacy.notSaved',
  );
  const leaving = signOut(currentAuthRef.current, setAuth);
  enterAs(null);
  enterAs('leo');
  answer();
  await Promise.all([sending, leaving]);
  expect([teardown.mock.calls, setAuth.mock.calls]).toEqual([[], []]);
});
