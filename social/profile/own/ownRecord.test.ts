import { expect, it, onTestFinished, vi } from 'vitest';
import { normalizeAuthUserFields } from '@/foundation/api/userRecord';
import { withIMChange } from '@/foundation/chat/chatClient';
import { beginOwnUserUpdate } from '@/foundation/session/ownUser';
import { sessionStore, setAuth } from '@/foundation/session/sessionStore';
import { replaceAvatar, saveProfile } from './ownRecord';

vi.mock('@/foundation/chat/chatClient', async (original) => ({
  ...(await original<object>()),
  withIMChange: vi.fn(),
}));

function signInWithOldPicture() {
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
}
const picture = () => sessionStore.get().auth?.user.profileImage;

it.each([
  ['will learn of it', () => new Promise(() => undefined), 'saved'],
  ['can’t be told', () => Promise.reject(new Error('no line')), 'failed'],
])('shows the new picture of an account whose chats %s', async (_, tell, outcome) => {
  vi.mocked(withIMChange).mockImplementation(tell);
  const fetched = async (url: string) =>
    new Response(url.startsWith('blob:') ? 'bytes' : '{"data":{"profileImage":"/new.png"}}');
  vi.stubGlobal('fetch', fetched);
  vi.useFakeTimers();
  signInWithOldPicture();
  const replaced = replaceAvatar('blob:picture.png').then(
    () => 'saved',
    () => 'failed',
  );
  await vi.advanceTimersByTimeAsync(25_000);
  expect(await replaced).toBe(outcome);
  expect(picture()).toBe('/new.png');
});

it('keeps a new picture, wallet and Vorna ID when a name that was saved before them is answered late', async () => {
  vi.mocked(withIMChange).mockResolvedValue(undefined);
  let answerSaving = (_answer: Response) => undefined as void;
  vi.stubGlobal('fetch', async (url: string) => {
    if (url.endsWith('/profile')) return new Promise((resolve) => (answerSaving = resolve));
    return new Response(url.startsWith('blob:') ? 'bytes' : '{"data":{"profileImage":"/new.png"}}');
  });
  signInWithOldPicture();
  const saved = saveProfile({ name: 'Maya', description: '', gender: null, region: null });
  await replaceAvatar('blob:picture.png');
  const wallets = [{ id: 1, chainType: 'evm' as const, walletAddress: '0x1', isPrimary: true }];
  beginOwnUserUpdate()((user) => ({ ...user, wallets, vornaId: 'new_maya' }));
  const before = { id: 7, name: 'Maya', profileImage: '/old.png', vornaId: 'maya', wallets: [] };
  answerSaving(new Response(JSON.stringify({ data: before })));
  await saved;
  const user = { name: 'Maya', profileImage: '/new.png', vornaId: 'new_maya', wallets };
  expect(sessionStore.get().auth?.user).toMatchObject(user);
});
