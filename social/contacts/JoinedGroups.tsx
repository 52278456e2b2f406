import { useQuery } from '@tanstack/react-query';
import { buildChatConversationID } from '@/foundation/chat/conversationIds';
import { openConversation } from '@/chat/list/conversationActions';
import { useTexts } from '@/foundation/i18n/texts';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { UserRow } from '@/foundation/ui/people/UserRow';
import { joinedGroupsQuery } from '@/social/groups/joinedGroups';
import { PeoplePage } from './PeoplePage';

export function JoinedGroups() {
  const t = useTexts();
  const groups = useQuery(joinedGroupsQuery);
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
    <PeoplePage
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
