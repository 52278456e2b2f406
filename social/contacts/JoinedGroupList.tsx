import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { buildChatConversationID } from '@/foundation/chat/conversationIds';
import { openConversation } from '@/chat/list/conversationActions';
import type { IMChat } from '@/platform/im/client/chat.types';
import { listenToChat, withIMAction } from '@/foundation/chat/chatClient';
import { useTexts } from '@/foundation/i18n/texts';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { UserRow } from '@/foundation/ui/people/UserRow';
import { EVENT } from '@/platform/im/constants';
import { sortByName } from './contactSections';
import { PeopleListPage } from './PeopleListPage';

const fetchJoinedGroups = async () => {
  const run = { actionName: 'GET_GROUP_LIST', run: (chat: IMChat) => chat.getGroupList() };
  const { groupList } = (await withIMAction(run)).data;
  return sortByName(groupList.map((group) => ({ ...group, name: group.name || group.groupID })));
};

export function JoinedGroupList() {
  const t = useTexts();
  const groups = useQuery({ queryKey: ['im', 'groups'], queryFn: fetchJoinedGroups, staleTime: 0 });
  const { refetch } = groups;
  // The page stays open below a group's chat, where the user may leave it.
  useEffect(() => {
    const readAgain = () => void refetch();
    return listenToChat({
      [EVENT.GROUP_LIST_UPDATED]: readAgain,
      [EVENT.CONVERSATION_DELETED]: readAgain,
      // A group that others have disbanded says so in its chat alone.
      [EVENT.CONVERSATION_LIST_UPDATED]: ({ data }) =>
        data.some(({ ending }) => ending) && readAgain(),
    });
  }, [refetch]);
  const empty = (
    <Loaded
      query={groups}
      failed="loading.pageError"
      empty={
        <EmptyState
          drawing="chats"
          title={t('contacts.noGroups')}
          subtitle={t('contacts.emptyGroups')}
        />
      }
    />
  );
  return (
    <PeopleListPage
      title={t('contacts.groupTitle')}
      rows={groups.data ?? []}
      keyOf={({ groupID }) => groupID}
      renderRow={({ groupID, name, avatar, memberCount }) => (
        <UserRow
          user={{
            userID: groupID,
            name,
            avatar,
            about: t('contacts.members', { count: memberCount }),
          }}
          onPress={() => openConversation(buildChatConversationID(groupID, 'group'))}
        />
      )}
      empty={empty}
    />
  );
}
