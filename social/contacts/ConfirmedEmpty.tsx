import { useQuery } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { withIMAction } from '@/foundation/chat/chatClient';
import { useIsChatReady } from '@/foundation/chat/useIsChatReady';
import { WaitingForChat } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import type { IMChat } from '@/platform/im/client/chat.types';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';

type PeopleList = 'friends' | 'blocked' | 'requests';

/** Each reads a list anew for all who show it. */
const READERS: Record<PeopleList, (chat: IMChat) => Promise<readonly unknown[]>> = {
  async friends(chat) {
    const { data } = await chat.getFriendList();
    TUIStore.update(StoreName.FRIEND, 'friendList', data);
    return data;
  },
  async blocked(chat) {
    const { data } = await chat.getBlacklist();
    TUIStore.update(StoreName.FRIEND, 'blacklist', data);
    return data;
  },
  async requests(chat) {
    const { data } = await chat.getFriendApplicationList();
    TUIStore.update(StoreName.FRIEND, 'friendApplicationList', data.friendApplicationList);
    TUIStore.update(StoreName.FRIEND, 'friendApplicationUnreadCount', data.unreadCount);
    return data.friendApplicationList;
  },
};

interface ConfirmedEmptyProps {
  list: PeopleList;
  children: ReactNode;
}

/**
 * Stands in place of an empty list of people. It may only not be loaded, so the chat service is asked before anybody
 * hears that there is nobody.
 */
export function ConfirmedEmpty({ list, children }: ConfirmedEmptyProps) {
  const isReady = useIsChatReady();
  const query = useQuery({
    queryKey: ['im', list],
    queryFn: () => withIMAction({ actionName: `READ_${list}`, run: READERS[list] }),
    enabled: isReady,
    ...{ staleTime: 0, gcTime: 0 },
  });
  if (!isReady) return <WaitingForChat />;
  return <Loaded query={query} failed="assets.loadFailed" empty={children} />;
}
