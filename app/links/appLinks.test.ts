import { beforeEach, expect, it, vi } from 'vitest';
import { takeReplayLink } from '@/live/replays/replayLinks';
import { readPendingInviteDeepLink } from '@/tasks/invites/inviteBinding';
import { dispatchWalletDeepLink } from '@/wallet/core/handoff/walletDeepLinks';
import { handleVornaDeepLink } from './appLinks';

vi.mock('@/live/replays/replayLinks', { spy: true });
vi.mock('@/wallet/core/handoff/walletDeepLinks', { spy: true });

beforeEach(async () => {
  vi.clearAllMocks();
  localStorage.clear();
});

/** The handler that has taken the link: each answers whether it did. */
async function takerOf(url: string): Promise<string> {
  await handleVornaDeepLink(url);
  const answers = async (spy: { mock: { results: { value: unknown }[] } }) =>
    spy.mock.results[0]?.value;
  if (await answers(vi.mocked(dispatchWalletDeepLink))) return 'wallet';
  const invite = await readPendingInviteDeepLink();
  if (invite) return `invite ${invite.code}`;
  if (await answers(vi.mocked(takeReplayLink))) return 'replay';
  return 'nobody';
}

it.each([
  ['vorna://wallet/login?state=1', 'wallet'],
  ['vorna://invite?code=%20ab12', 'invite AB12'],
  ['intent://invite?code=ab12#Intent;scheme=vorna;end', 'invite AB12'],
  ['https://anywhere.example/invite/?from=qr&code=ab12', 'invite AB12'],
  ['vorna://invite', 'nobody'],
  ['vorna://invites?code=ab12', 'nobody'],
  ['https://anywhere.example/invited?code=ab12', 'nobody'],
  ['vorna://replay/r%201', 'replay'],
  ['https://anywhere.example/api/live/replays/r1/share/view/?a=b', 'replay'],
  ['https://anywhere.example/api/live/replays/r1', 'nobody'],
  ['vorna://okx/login?state=1', 'wallet'],
  ['vorna://okx/sdk-return?attempt=7&stage=done', 'wallet'],
  ['vorna://okx/sdk-return?attempt=%20', 'nobody'],
  ['vorna://auth/x?code=1', 'nobody'],
  ['vorna://auth?signature=0x1', 'wallet'],
  ['vorna://okx/sign?state=1', 'wallet'],
  ['vorna://user/maya', 'nobody'],
  ['  ', 'nobody'],
])('%s is for: %s', async (url, taker) => {
  expect(await takerOf(url)).toBe(taker);
});
