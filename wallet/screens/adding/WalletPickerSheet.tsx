import { StyleSheet, Text } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Chevron } from '@/foundation/ui/Chevron';
import { ListGroup } from '@/foundation/ui/ListRow';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { Tappable } from '@/foundation/ui/Tappable';
import { WalletBrandIcon, type WalletPickerChoice } from './WalletBrandIcon';

interface WalletChoicesProps {
  /** The caller still works on a choice. */
  busy?: boolean;
  showBinance?: boolean;
  onSelect: (choice: WalletPickerChoice) => void;
}

interface WalletPickerSheetProps extends WalletChoicesProps {
  visible: boolean;
  onCancel: () => void;
}

const WALLETS: { id: WalletPickerChoice; name: string }[] = [
  { id: 'binance', name: 'Binance Wallet' },
  { id: 'okx', name: 'OKX Wallet' },
  { id: 'tokenpocket', name: 'TokenPocket' },
];

/** Asks which wallet app to use. */
export function WalletPickerSheet({ visible, onCancel, ...choices }: WalletPickerSheetProps) {
  const t = useTexts();
  return (
    <Sheet
      visible={visible}
      onClose={onCancel}
      title={t('loginAlert.walletPickerTitle')}
      footer={<Button kind="outline" label={t('common.cancel')} onPress={onCancel} />}
    >
      <WalletChoices {...choices} />
    </Sheet>
  );
}

export function WalletChoices({ busy, showBinance, onSelect }: WalletChoicesProps) {
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <ListGroup>
      {WALLETS.filter(({ id }) => id !== 'binance' || showBinance).map(({ id, name }) => (
        <Tappable
          key={id}
          feedback="highlight"
          disabled={busy}
          onPress={() => onSelect(id)}
          style={[common.pictureRow, busy && styles.disabled]}
        >
          <WalletBrandIcon brand={id} />
          <Text numberOfLines={1} style={[common.rowTitleMedium, styles.name]}>
            {name}
          </Text>
          <Chevron />
        </Tappable>
      ))}
    </ListGroup>
  );
}

const styles = StyleSheet.create({
  disabled: { opacity: 0.5 },
  name: { flex: 1 },
});
