import { useQuery } from '@tanstack/react-query';
import { buildChatConversationID } from '@/foundation/chat/conversationIds';
import { openConversation } from '@/chat/list/conversationActions';
import type { IMChat } from '@/platform/im/client/chat.types';
import { withIMAction } from '@/foundation/chat/chatClient';
import { useTexts } from '@/foundation/i18n/texts';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { UserRow } from '@/foundation/ui/people/UserRow';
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
