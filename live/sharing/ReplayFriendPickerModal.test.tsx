import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { TUIStore } from '@/platform/im/engine';
import { StoreName, TYPES } from '@/platform/im/constants';
import { ReplayFriendPickerModal } from './ReplayFriendPickerModal';

// Sheets need a phone's animations.
vi.mock('@/foundation/ui/layers/Sheet', () => ({
  Sheet: ({ children }: { children: ReactNode }) => children,
}));

it('draws only the first of a thousand friends', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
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
  const page = document.createElement('div');
  const root = createRoot(page);
  const nothing = () => {};
  await act(async () =>
    root.render(
      <ReplayFriendPickerModal visible sending={false} onClose={nothing} onPick={nothing} />,
    ),
  );
  expect(page.textContent).toContain('Friend 0');
  expect(page.textContent.match(/Friend \d+/g)?.length).toBeLessThan(100);
  await act(async () => root.unmount());
});
