import { afterEach, expect, it, vi } from 'vitest';
import { beforeSignOut } from '@/foundation/session/beforeSignOut';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { setTeardownSteps } from '@/foundation/session/teardown';
import { registerThemedAlertEmitter } from '@/foundation/ui/alerts/alerts';
import { enterAs } from '@/tests/enterAs';
import { deleteAccountAndSignOut, signOut } from './signOut';

afterEach(() => void vi.unstubAllGlobals());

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

it.each([
  ['was deleted by an earlier try whose answer was lost', 404, []],
  ['still exists', 401, ['Your account was not deleted']],
])('who deletes an account after its session ended reads whether it %s', async (_, found, told) => {
  setTeardownSteps({});
  const shown: (string | undefined)[] = [];
  registerThemedAlertEmitter(({ title }) => shown.push(title));
  vi.stubGlobal('fetch', async (url: string) => {
    const status = url.includes('/auth/user/') ? found : 401;
    return Response.json({ message: 'Refused' }, { status });
  });
  enterAs('maya');
  const session = { accessToken: 'token', im: { userId: 'maya' } } as AuthData;
  currentAuthRef.current = session;
  const setAuth = vi.fn();
  await deleteAccountAndSignOut(session, setAuth);
  expect([setAuth.mock.calls, shown]).toEqual([[[null]], told]);
});
