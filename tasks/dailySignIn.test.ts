import { afterEach, expect, it, vi } from 'vitest';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { postUcDailySignIn, triggerUcDailySignIn } from './dailySignIn';

afterEach(() => void vi.unstubAllGlobals());

it("claims the day's points with a question where the try at the sign-in has failed", async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  currentAuthRef.current = { accessToken: 'token', im: { userId: 'me' } } as AuthData;
  const fetched = vi.fn(async () => new Response('{}', { status: 500 }));
  vi.stubGlobal('fetch', fetched);
  await Promise.all([triggerUcDailySignIn('7'), postUcDailySignIn('7')]);
  await triggerUcDailySignIn('7');
  expect(fetched).toHaveBeenCalledTimes(1);
  fetched.mockImplementation(async () => new Response('{"code":0,"data":{}}'));
  await postUcDailySignIn('7');
  await postUcDailySignIn('7');
  expect(fetched).toHaveBeenCalledTimes(2);
});
