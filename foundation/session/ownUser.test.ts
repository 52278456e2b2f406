import { afterEach, expect, it, vi } from 'vitest';
import { normalizeAuthUserFields } from '@/foundation/api/userRecord';
import { beginOwnUserUpdate, readOwnUser } from './ownUser';
import { sessionStore, setAuth } from './sessionStore';

afterEach(() => {
  setAuth(null);
  vi.unstubAllGlobals();
});

it('keeps what was changed or read while an earlier answer was on its way', async () => {
  window.__VORNA_APP_CONFIG__ = { API_BASE_URL: 'https://api.test' };
  const answers: ((name: string) => void)[] = [];
  vi.stubGlobal('fetch', () => {
    const answer = (name: string) => new Response(JSON.stringify({ data: { id: 7, name } }));
    return new Promise((resolve) => answers.push((name) => resolve(answer(name))));
  });
  const name = () => sessionStore.get().auth?.user.name;
  setAuth({
    user: normalizeAuthUserFields({ id: 7, name: 'Maya' }),
    im: { sdkAppId: 1, userId: 'im7', userSig: 'sig' },
    accessToken: 'token',
    loginMethod: 'email',
  });

  const readings = [readOwnUser(), readOwnUser()];
  await expect.poll(() => answers.length).toBe(2);
  answers[1]?.('Maya Berg');
  await readings[1];
  answers[0]?.('Maya');
  await readings[0];
  expect(name()).toBe('Maya Berg');

  const reading = readOwnUser();
  await expect.poll(() => answers.length).toBe(3);
  beginOwnUserUpdate()((user) => ({ ...user, name: 'Maya L.' }));
  answers[2]?.('Maya Berg');
  // What the answer says of other things, such as a new wallet, may be lost with it: it is asked for again.
  await expect.poll(() => answers.length).toBe(4);
  expect(name()).toBe('Maya L.');
  answers[3]?.('Maya of the sea');
  await reading;
  expect(name()).toBe('Maya of the sea');
});
