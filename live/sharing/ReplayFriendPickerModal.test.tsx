import { QueryClientProvider } from '@tanstack/react-query';
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, it, vi } from 'vitest';
import { withIMAction } from '@/foundation/chat/chatClient';
import { AppError } from '@/foundation/errors/appError';
import { queryClient } from '@/foundation/query/queryClient';
import { TUIStore } from '@/platform/im/engine';
import { StoreName, TYPES } from '@/platform/im/constants';
import { ReplayFriendPickerModal } from './ReplayFriendPickerModal';

// Sheets need a phone's animations.
vi.mock('@/foundation/ui/layers/Sheet', () => ({
  Sheet: ({ children }: { children: ReactNode }) => children,
}));

vi.mock('@/foundation/chat/chatClient', { spy: true });
vi.mock('@/foundation/chat/useIsChatReady', () => ({ useIsChatReady: () => true }));

const nothing = () => {};
async function open() {
  const page = document.createElement('div');
  const root = createRoot(page);
  const picker = (
    <ReplayFriendPickerModal visible sending={false} onClose={nothing} onPick={nothing} />
  );
  await act(async () =>
    root.render(<QueryClientProvider client={queryClient}>{picker}</QueryClientProvider>),
  );
  return { page, close: () => act(async () => root.unmount()) };
}
beforeEach(() => void vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true));

it('says so when the friends can’t be loaded, not that there are none, and tries again', async () => {
  vi.mocked(withIMAction)
    .mockRejectedValueOnce(new AppError('failed'))
    .mockResolvedValueOnce({ data: [] });
  const { page, close } = await open();
  await vi.waitFor(() => expect(page.textContent).toContain('Failed to load'));
  await act(async () => page.querySelector<HTMLElement>('[role=button]')?.click());
  await vi.waitFor(() => expect(page.textContent).toBe('No friends yet'));
  await close();
});

it('draws only the first of a thousand friends', async () => {
  const friendList = Array.from({ length: 1000 }, (_, at) => {
    const userID = `friend-${at}`;
    const profile = {
      userID,
      nick: `Friend ${at}`,
      avatar: '',
      allowType: TYPES.ALLOW_TYPE_ALLOW_ANY,
    };
    return { userID, remark: '', profile };
  });
  TUIStore.update(StoreName.FRIEND, 'friendList', friendList as never);
  const { page, close } = await open();
  expect(page.textContent).toContain('Friend 0');
  expect(page.textContent.match(/Friend \d+/g)?.length).toBeLessThan(100);
  await close();
});
