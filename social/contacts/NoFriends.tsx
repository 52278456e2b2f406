import { useQuery } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { withIMAction } from '@/foundation/chat/chatClient';
import { useIsChatReady } from '@/foundation/chat/useIsChatReady';
import { WaitingForChat } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';

async function readFriends() {
  const { data } = await withIMAction({
    actionName: 'READ_FRIENDS',
    run: (chat) => chat.getFriendList(),
  });
  TUIStore.update(StoreName.FRIEND, 'friendList', data);
  return data;
}

/**
 * Stands in place of an empty list of friends. They may only not be loaded, so the chat service is asked before anybody
 * hears that they have none.
 */
export function NoFriends({ children }: { children: ReactNode }) {
  const isReady = useIsChatReady();
  const query = useQuery({
    queryKey: ['im', 'friends'],
    queryFn: readFriends,
    enabled: isReady,
    ...{ staleTime: 0, gcTime: 0 },
  });
  if (!isReady) return <WaitingForChat />;
  return <Loaded query={query} failed="assets.loadFailed" empty={children} />;
}
