import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { FlatList } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { UserRow } from '@/foundation/ui/people/UserRow';
import { SearchField } from '@/foundation/ui/SearchField';
import {
  groupMemberOptionsQuery,
  type GroupMemberOption,
} from '@/social/groups/members/groupMemberOptions';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { CloseButton } from './CloseButton';

interface ExclusiveRedpacketRecipientPickerProps {
  visible: boolean;
  groupId: string;
  /** The selected member. */
  selectedUserId?: string;
  onClose(): void;
  onSelect(member: GroupMemberOption): void;
}

/** Picks the one member of the group who may open an exclusive red packet. */
export function ExclusiveRedpacketRecipientPicker({
  visible,
  onClose,
  ...list
}: ExclusiveRedpacketRecipientPickerProps) {
  const t = useTexts();
  return (
    <Sheet
      visible={visible}
      onClose={onClose}
      isTall
      title={t('assets.redpacket.pickRecipientTitle')}
      right={<CloseButton onPress={onClose} />}
    >
      <Members {...list} />
    </Sheet>
  );
}

const matches =
  (search: string) =>
  ({ displayName, userId }: GroupMemberOption) =>
    `${displayName} ${userId}`.toLowerCase().includes(search.trim().toLowerCase());

function Members(props: Omit<ExclusiveRedpacketRecipientPickerProps, 'visible' | 'onClose'>) {
  const { groupId, selectedUserId, onSelect } = props;
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const [search, setSearch] = useState('');
  // Read anew at each opening: members who have left can't open a red packet.
  const members = useQuery({ ...groupMemberOptionsQuery(groupId), refetchOnMount: 'always' });
  return (
    <>
      <SearchField
        value={search}
        onChangeText={setSearch}
        placeholder={t('assets.redpacket.pickRecipientSearch')}
      />
      <FlatList
        data={(members.data ?? []).filter(matches(search))}
        extraData={selectedUserId}
        keyExtractor={({ userId }) => userId}
        keyboardShouldPersistTaps="handled"
        renderItem={({ item }) => (
          <UserRow
            user={{ userID: item.userId, name: item.displayName, avatar: item.avatarUrl }}
            right={
              item.userId === selectedUserId && (
                <Icon name="checkmark-circle" size={20} color={v9.brandDeep} />
              )
            }
            onPress={() => onSelect(item)}
          />
        )}
        ListEmptyComponent={
          <Loaded
            query={members}
            failed="assets.loadFailed"
            empty={
              <EmptyState icon="people-outline" title={t('assets.redpacket.pickRecipientEmpty')} />
            }
          />
        }
      />
    </>
  );
}
