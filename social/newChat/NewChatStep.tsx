import { openConversation } from '@/chat/list/conversationActions';
import { buildChatConversationID } from '@/foundation/chat/conversationIds';
import { useTexts } from '@/foundation/i18n/texts';
import { onShowUserInfo } from '@/foundation/people/profileLayer';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import type { Person } from '@/foundation/ui/people/UserRow';
import { PillTabs } from '@/foundation/ui/PillTabs';
import type { FriendRecord } from '@/platform/im/models/people';
import { GroupSearchPanel } from '@/social/groups/GroupSearchPanel';
import type { UserSearchState } from './useUserSearch';
import { UserSearch, UserSelectList } from './UserSelectList';

export type NewChatTab = 'contacts' | 'groups';

interface NewChatStepProps {
  tab: NewChatTab;
  onChangeTab(tab: NewChatTab): void;
  friends: readonly FriendRecord[];
  search: UserSearchState;
  onHide(): void;
  onBeginGroup(): void;
}

/** The first step of a new chat: finds a person or a group. */
export function NewChatStep(props: NewChatStepProps) {
  const { tab, onChangeTab, friends, search, onHide, onBeginGroup } = props;
  const t = useTexts();
  /**
   * Opens the chat of a friend; for other people the profile card, from which they can be messaged if they allow
   * it.
   */
  const openChatOrProfile = ({ userID, name, avatar }: Person) => {
    onHide();
    if (friends.some((friend) => friend.userID === userID)) {
      openConversation(buildChatConversationID(userID, 'c2c'));
    } else onShowUserInfo({ userID, nick: name, avatar, addFriendEntry: 'other' });
  };
  return (
    <>
      <PillTabs
        tabs={[
          { key: 'contacts', label: t('newChat.tabContacts') },
          { key: 'groups', label: t('newChat.tabSearchGroup') },
        ]}
        active={tab}
        onChange={onChangeTab}
      />
      {tab === 'groups' ? (
        <GroupSearchPanel onAfterJoin={onHide} />
      ) : (
        <>
          <UserSearch search={search} />
          <ListGroup>
            <ListRow
              icon="add"
              title={t('Conversation.NEW_GROUP')}
              chevron
              onPress={onBeginGroup}
            />
          </ListGroup>
          <UserSelectList search={search} onPress={openChatOrProfile} />
        </>
      )}
    </>
  );
}
