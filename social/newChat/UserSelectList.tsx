import { FlatList, StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { EmptyState, LoadingState } from '@/foundation/ui/page/EmptyState';
import { ListGroup } from '@/foundation/ui/ListRow';
import { SearchField } from '@/foundation/ui/SearchField';
import { UserRow, type Person } from '@/foundation/ui/people/UserRow';
import { NoFriends } from '@/social/contacts/NoFriends';
import { UserNotFound } from './UserNotFound';
import type { UserSearchState } from './useUserSearch';

/** A search field for people. Typing filters the friends; others are searched for when the user submits. */
export function UserSearch({ search }: { search: UserSearchState }) {
  const t = useTexts();
  return (
    <SearchField
      value={search.keyword}
      onChangeText={search.edit}
      onSearch={search.search}
      placeholder={t('contacts.searchAddPlaceholder')}
    />
  );
}

interface PeopleListProps {
  search: UserSearchState;
  /** Given when several people can be chosen. */
  selected?: readonly Person[];
  onPress(user: Person): void;
}

export function UserSelectList({ search, selected, onPress }: PeopleListProps) {
  const t = useTexts();
  if (search.isSearching) return <LoadingState />;
  if (search.isSearched && search.shown.length === 0) return <UserNotFound search={search} />;
  if (search.shown.length === 0) {
    // No friend matches; the search may find other people.
    if (search.keyword) {
      return <Button block kind="tonal" label={t('contacts.search')} onPress={search.search} />;
    }
    return (
      <NoFriends>
        <EmptyState drawing="people" title={t('newChat.noFriends')} />
      </NoFriends>
    );
  }
  return (
    <ListGroup style={styles.card}>
      <FlatList
        data={search.shown}
        keyExtractor={({ userID }) => userID}
        keyboardShouldPersistTaps="handled"
        extraData={selected}
        ItemSeparatorComponent={Divider}
        renderItem={({ item }) => (
          <UserRow
            user={item}
            isChecked={selected?.some(({ userID }) => userID === item.userID)}
            onPress={() => onPress(item)}
          />
        )}
      />
    </ListGroup>
  );
}

/** Under the names, not under the pictures. */
function Divider() {
  const common = commonStylesFor(useAppTheme().theme);
  return <View style={[common.dividerSoft, styles.line]} />;
}

const styles = StyleSheet.create({ card: { flexShrink: 1 }, line: { marginLeft: 70 } });
