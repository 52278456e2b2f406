/*
 * Two sheets that each show a list and hand the tapped item to their owner, one for token balances
 * and one for group members. Neither keeps state: visibility, items and callbacks come in as
 * props.
 */
import { FlatList } from 'react-native';
import { tokenKeyOf, type TokenBalanceRow } from '@/foundation/api/walletTokens';
import { useTexts } from '@/foundation/i18n/texts';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { UserRow } from '@/foundation/ui/people/UserRow';
import type { GroupMemberOption } from '@/social/groups/members/memberOptions';
import { formatTokenAmount } from '@/wallet/core/assets/format';
import { TokenRow } from '@/wallet/screens/tokens/TokenRow';

interface PickerProps<T> {
  visible: boolean;
  onClose(): void;
  /**
   * Gets the whole item, not its key. A tap does not call onClose, so the owner has to hide the
   * sheet itself.
   */
  onChoose(chosen: T): void;
}

export function TokenSheet(props: PickerProps<TokenBalanceRow> & { rows: TokenBalanceRow[] }) {
  const { visible, rows, onClose, onChoose } = props;
  const t = useTexts();
  return (
    <Sheet visible={visible} onClose={onClose} title={t('assets.redpacket.pickToken')}>
      <FlatList
        data={rows}
        keyExtractor={tokenKeyOf}
        renderItem={({ item }) => (
          <TokenRow
            token={item}
            about="network"
            value={formatTokenAmount(item.balance)}
            onPress={() => onChoose(item)}
          />
        )}
      />
    </Sheet>
  );
}

/**
 * Each userId serves as a list key and must not occur twice in people. The row is drawn from a
 * small user object made here, yet onChoose gets the original option.
 */
export function RecipientSheet(
  props: PickerProps<GroupMemberOption> & { people: GroupMemberOption[] },
) {
  const { visible, people, onClose, onChoose } = props;
  const t = useTexts();
  return (
    <Sheet visible={visible} onClose={onClose} title={t('assets.redpacket.pickRecipientHint')}>
      <FlatList
        data={people}
        keyExtractor={({ userId }) => userId}
        renderItem={({ item }) => (
          <UserRow
            user={{ userID: item.userId, name: item.displayName, avatar: item.avatarUrl }}
            onPress={() => onChoose(item)}
          />
        )}
      />
    </Sheet>
  );
}
