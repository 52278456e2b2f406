import { expect, it, onTestFinished, vi } from 'vitest';
import { normalizeAuthUserFields } from '@/foundation/api/userRecord';
import { withIMChange } from '@/foundation/chat/chatClient';
import { sessionStore, setAuth } from '@/foundation/session/sessionStore';
import { replaceAvatar } from './ownRecord';

vi.mock('@/foundation/chat/chatClient', async (original) => ({
  ...(await original<object>()),
  withIMChange: vi.fn(),
}));

it.each([
  ['will learn of it', () => new Promise(() => undefined), 'saved'],
  ['can’t be told', () => Promise.reject(new Error('no line')), 'failed'],
])('shows the new picture of an account whose chats %s', async (_, tell, outcome) => {
  vi.mocked(withIMChange).mockImplementation(tell);
  const fetched = async (url: string) =>
    new Response(url.startsWith('blob:') ? 'bytes' : '{"data":{"profileImage":"/new.png"}}');
  vi.stubGlobal('fetch', fetched);
  vi.useFakeTimers();
  onTestFinished(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
    setAuth(null);
  });
  setAuth({
    user: normalizeAuthUserFields({ id: 7, profileImage: '/old.png' }),
    im: { sdkAppId: 1, userId: 'im7', userSig: 'sig' },
    accessToken: 'token',
    loginMethod: 'email',
  });
  const replaced = replaceAvatar('blob:picture.png').then(
    () => 'saved',
    () => 'failed',
  );
  await vi.advanceTimersByTimeAsync(25_000);
  expect(await replaced).toBe(outcome);
  expect(sessionStore.get().auth?.user.profileImage).toBe('/new.png');
});
