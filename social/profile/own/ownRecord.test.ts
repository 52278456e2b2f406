import { expect, it, onTestFinished, vi } from 'vitest';
import { normalizeAuthUserFields } from '@/foundation/api/userRecord';
import { sessionStore, setAuth } from '@/foundation/session/sessionStore';
import { replaceAvatar } from './ownRecord';

vi.mock('@/foundation/chat/chatClient', async (original) => ({
  ...(await original<object>()),
  withIMChange: () => new Promise(() => undefined),
}));

it('shows the new picture also while the chats can’t be told', async () => {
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
  const replaced = replaceAvatar('blob:picture.png');
  await Promise.all([vi.advanceTimersByTimeAsync(25_000), replaced]);
  expect(sessionStore.get().auth?.user.profileImage).toBe('/new.png');
});
