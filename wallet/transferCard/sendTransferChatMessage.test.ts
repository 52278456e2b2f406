import { expect, it, vi } from 'vitest';
import { getImLoginPromise } from '@/chat/session/imSession';
import { AppError } from '@/foundation/errors/appError';
import { enterAs } from '@/tests/enterAs';
import { TUIChatService } from '@/platform/im/engine';
import { sendTransferChatMessage } from './sendTransferChatMessage';

vi.mock('@/chat/session/imSession');
vi.mock('@/platform/im/engine');
vi.mock('@/chat/core/followLatest');
vi.mock('@/foundation/chat/chatClient', () => ({ waitForIMChat: async () => ({}) }));

it.each([
  ['refuses is over', false, 'refused'],
  ['was sending at the sign-out is sent later', true, 'notBegun'],
])('a card that the chat %s', async (_what, isSigningOut, reason) => {
  enterAs('maya');
  vi.mocked(getImLoginPromise).mockReturnValue(Promise.resolve());
  vi.mocked(TUIChatService.sendCustomMessage).mockImplementation(async () => {
    if (isSigningOut) vi.mocked(getImLoginPromise).mockReturnValue(null);
    throw new AppError('refused');
  });
  const claim = { txHash: '0x1', chainId: '7', amount: '1', symbol: 'HBR' };
  const sent = sendTransferChatMessage({ ...claim, userId: 'maya', peerUserId: 'leo' });
  await expect(sent).rejects.toMatchObject({ reason });
});
