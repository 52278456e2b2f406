/*
 * Offers the wallets a user can connect, as a complete sheet or as a bare list for a sheet that
 * the caller builds. Which rows appear depends on the caller's wish and on what the platform
 * modules report as available. The single row is exported too, so that other lists of wallets look
 * the same. Nothing is remembered here: choices and cancels go to the caller.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Chevron } from '@/foundation/ui/Chevron';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { ListGroup } from '@/foundation/ui/ListRow';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { Tappable } from '@/foundation/ui/Tappable';
import { hasRelay } from '@/platform/wallets/relayWallets';
import { hasSessionWallets } from '@/platform/wallets/sessionWallets';
import { WalletBrandIcon, type WalletPickerChoice } from './WalletBrandIcon';

/** A wallet app, or any wallet on another device. */
export type WalletChoice = WalletPickerChoice | 'elsewhere';

interface WalletChoicesProps {
  /** The caller still works on a choice. */
  busy?: boolean;
  /**
   * A wish, not a promise: the row also needs session wallets to be available.
   */
  showBinance?: boolean;
  onSelect: (choice: WalletChoice) => void;
}

/**
 * Takes over the props of the list, so that the sheet can pass them on untouched and needs only
 * its own two.
 */
interface WalletPickerSheetProps extends WalletChoicesProps {
  visible: boolean;
  onCancel: () => void;
}

/**
 * Holds just the wallets with a known brand, in the order shown. The row for a wallet elsewhere is
 * added apart from it, because its name is translated and it has no brand.
 */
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

/**
 * Has no sheet, title or cancel button, so it can stand beside other content, such as an error
 * text.
 */
export function WalletChoices({ busy, showBinance, onSelect }: WalletChoicesProps) {
  const t = useTexts();
  // Binance is offered only if both are true. With showBinance left out, the list begins with OKX
  // even where session wallets are available.
  const hasBinance = showBinance && hasSessionWallets;
  return (
    <ListGroup>
      {WALLETS.filter(({ id }) => id !== 'binance' || hasBinance).map(({ id, name }) => (
        <WalletRow key={id} brand={id} name={name} disabled={busy} onPress={() => onSelect(id)} />
      ))}
      {hasRelay && (
        <WalletRow
          icon="qr-code-outline"
          name={t('walletSession.elsewhere')}
          disabled={busy}
          onPress={() => onSelect('elsewhere')}
        />
      )}
    </ListGroup>
  );
}

/**
 * The brand and the icon are independent: a caller that gives both gets two pictures, and one that
 * gives neither gets a row with just the name.
 */
interface WalletRowProps {
  brand?: WalletPickerChoice;
  /** For a wallet without a known brand. */
  icon?: IconName;
  name: string;
  disabled?: boolean;
  onPress: () => void;
}

/**
 * A disabled row takes no presses and is drawn at half opacity, so a list whose caller is busy
 * stays in place but looks inactive.
 */
export function WalletRow({ brand, icon, name, disabled, onPress }: WalletRowProps) {
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <Tappable
      feedback="highlight"
      disabled={disabled}
      onPress={onPress}
      style={[common.pictureRow, disabled && styles.disabled]}
    >
      {brand && <WalletBrandIcon brand={brand} />}
      {icon && (
        <View style={[common.iconTile, { backgroundColor: theme.v9.iconTileBg }]}>
          <Icon name={icon} color={theme.v9.brandDeep} />
        </View>
      )}
      <Text numberOfLines={1} style={[common.rowTitleMedium, styles.name]}>
        {name}
      </Text>
      <Chevron />
    </Tappable>
  );
}

/**
 * The name takes the free width, which pushes the chevron to the end of the row and lets a long
 * name be cut to one line.
 */
const styles = StyleSheet.create({
  disabled: { opacity: 0.5 },
  name: { flex: 1 },
});
