import { QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { queryClient } from '@/foundation/query/queryClient';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { useRedpacketIdentity } from './useRedpacketIdentity';

vi.mock('@/foundation/session/AuthProvider', () => ({
  useAuth: () => ({ auth: currentAuthRef.current }),
}));

it.each([
  ['ann', 'r', 'ann,unknown'],
  // A copy of the card of somebody else.
  ['ann', 'other', 'ann'],
  ['bo', 'r', 'ann'],
])('on a card that %s has sent, with "%s" among the given ones: %s', async (sender, given, ids) => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const session = { user: { id: 'ann', wallets: [] }, im: { userId: 'ann' }, accessToken: 't' };
  currentAuthRef.current = session as unknown as AuthData;
  queryClient.clear();
  vi.stubGlobal('fetch', async () =>
    Response.json({ data: { items: [{ redpacketId: given, role: 'sent' }] } }),
  );
  const packet = { redpacketId: 'r', creatorId: 'unknown' };
  const Ids = () => useRedpacketIdentity(packet, sender).join();
  const box = document.createElement('div');
  const root = createRoot(box);
  await act(async () =>
    root.render(
      <QueryClientProvider client={queryClient}>
        <Ids />
      </QueryClientProvider>,
    ),
  );
  await act(() => vi.waitFor(() => expect(queryClient.isFetching()).toBe(0)));
  expect(box.textContent).toBe(ids);
  await act(async () => root.unmount());
});
