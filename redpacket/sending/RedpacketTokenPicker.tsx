/*
 * Shows token balances in a sheet and passes the tapped row to its owner. It keeps no state: the
 * owner decides when the sheet is visible, and a tap on a row does not close it, so onSelect has
 * to see to that.
 */
import { FlatList } from 'react-native';
import { tokenKeyOf, type TokenBalanceRow } from '@/foundation/api/wallet/tokens';
import { useTexts } from '@/foundation/i18n/texts';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { formatTokenAmount } from '@/wallet/core/assets/format';
import { TokenRow } from '@/wallet/screens/tokens/TokenRow';
import { CloseButton } from './CloseButton';

interface RedpacketTokenPickerProps {
  visible: boolean;
  rows: readonly TokenBalanceRow[];
  /**
   * Serves both the sheet's own closing and the button at its right.
   */
  onClose(): void;
  onSelect(row: TokenBalanceRow): void;
}

/** Picks the token of the red packet. */
export function RedpacketTokenPicker({
  visible,
  rows,
  onClose,
  onSelect,
}: RedpacketTokenPickerProps) {
  const t = useTexts();
  return (
    <Sheet
      visible={visible}
      onClose={onClose}
      title={t('assets.redpacket.pickToken')}
      right={<CloseButton onPress={onClose} />}
    >
      <FlatList
        data={rows}
        keyExtractor={tokenKeyOf}
        renderItem={({ item }) => (
          <TokenRow
            token={item}
            about="network"
            value={formatTokenAmount(item.balance)}
            onPress={() => onSelect(item)}
          />
        )}
      />
    </Sheet>
  );
}
