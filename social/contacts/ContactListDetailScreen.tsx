import type { ScreenProps } from '@/foundation/navigation/routes';
import { BlockedUserList } from './BlockedUserList';
import { FriendList } from './FriendList';
import { JoinedGroupList } from './JoinedGroupList';
import { NewContacts } from './NewContacts';

/** A contact list: new contacts, friends, groups or blocked people. */
export function ContactListDetailScreen({ route }: ScreenProps<'ContactListDetail'>) {
  switch (route.params.type) {
    case 'new':
      return <NewContacts />;
    case 'blocked':
      return <BlockedUserList />;
    case 'group':
      return <JoinedGroupList />;
    case 'friends':
      return <FriendList />;
  }
}
