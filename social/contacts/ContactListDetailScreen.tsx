import type { ScreenProps } from '@/foundation/navigation/routes';
import { BlockedPeople } from './BlockedPeople';
import { Friends } from './Friends';
import { JoinedGroups } from './JoinedGroups';
import { NewContacts } from './NewContacts';

/** One of the lists behind the contacts. */
export function ContactListDetailScreen({ route }: ScreenProps<'ContactListDetail'>) {
  switch (route.params.type) {
    case 'new':
      return <NewContacts />;
    case 'blocked':
      return <BlockedPeople />;
    case 'group':
      return <JoinedGroups />;
    case 'friends':
      return <Friends />;
  }
}
