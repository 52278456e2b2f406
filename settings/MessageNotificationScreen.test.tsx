import { QueryClientProvider } from '@tanstack/react-query';
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { notificationChoice } from '@/chat/session/notificationMode';
import { delay } from '@/foundation/flow/withTimeout';
import { queryClient } from '@/foundation/query/queryClient';
import { enterAs } from '@/tests/enterAs';
import { MessageNotificationScreen } from './MessageNotificationScreen';

vi.mock('@/foundation/chat/chatClient', () => ({ withIMChange: async () => undefined }));
vi.mock('@/foundation/ui/alerts/alerts');
vi.mock('@/foundation/ui/page/Page', () => ({
  Page: ({ children }: { children: ReactNode }) => children,
}));

it.each([
  ['granted', true],
  ['denied', false],
])('notifications that are turned on with their permission %s are on: %s', async (answer, isOn) => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const system = {
    permission: 'default',
    requestPermission: async () => (system.permission = answer),
  };
  vi.stubGlobal('Notification', system);
  enterAs(answer);
  notificationChoice.set({ mode: 'receive_and_notify', isOn: false });
  const page = document.body.appendChild(document.createElement('div'));
  const root = createRoot(page);
  await act(async () =>
    root.render(
      <QueryClientProvider client={queryClient}>
        <MessageNotificationScreen />
      </QueryClientProvider>,
    ),
  );
  const isAsked = () => expect(page.textContent).toContain('Turn On');
  await act(() => vi.waitFor(isAsked));
  await act(async () => page.querySelector('input')?.click());
  await act(() => delay(50));
  expect([system.permission, notificationChoice.get()?.isOn]).toEqual([answer, isOn]);
  await act(async () => root.unmount());
});
