/*
 * Shows a bottom sheet on which the user picks a wallet app or cancels. The sheet comes either in
 * a modal of its own or as a plain view inside a dialog that is already open. It keeps no state: a
 * choice or a cancel goes straight to the caller, who has to change `visible` to make it go away.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { AppModal } from '@/foundation/ui/AppModal';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets, useModalSafeAreaTop } from '@/foundation/ui/safeArea';
import { Tappable } from '@/foundation/ui/Tappable';
import { WalletBrandIcon, type WalletPickerChoice } from './WalletBrandIcon';

/**
 * Shared by the outer component and the inner sheet, though the inner one does not read `visible`:
 * the outer one has already dealt with it.
 */
interface WalletPickerSheetProps {
  visible: boolean;
  /** The caller still works on a choice. */
  busy?: boolean;
  /** Drawn inside a dialog that the caller already shows. */
  withinModal?: boolean;
  /**
   * Left out counts as false, so the Binance row appears only where a caller asks for it.
   */
  showBinance?: boolean;
  /**
   * Reports the choice and nothing more; the sheet does not close itself afterwards.
   */
  onSelect: (choice: WalletPickerChoice) => void;
  onCancel: () => void;
}

/**
 * The order here is the order on the screen. The id goes to the caller and picks the icon, while
 * the name is both shown and read out.
 */
const WALLETS: { id: WalletPickerChoice; name: string }[] = [
  { id: 'binance', name: 'Binance Wallet' },
  { id: 'okx', name: 'OKX Wallet' },
  { id: 'tokenpocket', name: 'TokenPocket' },
];

export function WalletPickerSheet({ withinModal, ...props }: WalletPickerSheetProps) {
  // No second modal is opened here, so being hidden means drawing nothing. A close request, such
  // as Android's back button, then reaches the surrounding dialog and not this component, so the
  // caller has to handle it there.
  if (withinModal) return props.visible ? <Sheet {...props} /> : null;
  return (
    <AppModal visible={props.visible} onRequestClose={props.onCancel}>
      <Sheet {...props} />
    </AppModal>
  );
}

/**
 * The mask fills the whole area, with the sheet at its lower end. The empty part above the sheet
 * is itself a button that cancels, and it takes up whatever height the sheet leaves.
 */
function Sheet({ busy, showBinance, onSelect, onCancel }: WalletPickerSheetProps) {
  const { v9, radius } = useAppTheme().theme;
  const t = useTexts();
  const { bottom } = useAppSafeAreaInsets();
  const top = useModalSafeAreaTop();
  // Filtered before drawing, so that the dividers fit the rows really shown: without Binance, OKX
  // gets index 0 and has no divider above it, and TokenPocket gets index 1 and has one.
  const wallets = WALLETS.filter(({ id }) => id !== 'binance' || showBinance);
  // The 12 on top of the inset keeps a tall sheet clear of the screen's upper edge. At the bottom
  // the larger value wins: an inset of 34 gives 34, and an inset of 0 still gives 16.
  return (
    <View style={[styles.fill, { backgroundColor: v9.mask, paddingTop: top + 12 }]}>
      <Tappable accessibilityLabel={t('common.cancel')} onPress={onCancel} style={styles.fill} />
      <View
        accessibilityViewIsModal
        style={[
          styles.sheet,
          {
            backgroundColor: v9.bgPage,
            paddingBottom: Math.max(bottom, 16),
            borderTopLeftRadius: radius.xxl,
            borderTopRightRadius: radius.xxl,
          },
        ]}
      >
        <Text accessibilityRole="header" style={[styles.title, { color: v9.textTitle }]}>
          {t('loginAlert.walletPickerTitle')}
        </Text>
        <View style={[styles.card, { backgroundColor: v9.bgCard }]}>
          {wallets.map(({ id, name }, index) => (
            <View key={id}>
              {index > 0 && <View style={[styles.divider, { backgroundColor: v9.divider }]} />}
              <Tappable
                feedback="highlight"
                accessibilityLabel={name}
                accessibilityState={{ disabled: busy }}
                disabled={busy}
                onPress={() => onSelect(id)}
                style={[styles.row, busy && styles.disabled]}
              >
                <WalletBrandIcon brand={id} />
                <Text numberOfLines={1} style={[styles.name, { color: v9.textTitle }]}>
                  {name}
                </Text>
                <Icon name="chevron-forward" size={18} color={v9.textSub} />
              </Tappable>
            </View>
          ))}
        </View>
        <Tappable
          feedback="highlight"
          onPress={onCancel}
          style={[styles.cancel, { backgroundColor: v9.bgCard }]}
        >
          <Text style={[styles.cancelText, { color: v9.textSub }]}>{t('common.cancel')}</Text>
        </Tappable>
      </View>
    </View>
  );
}

/**
 * The divider starts at 68 so that it lines up with the names: 16 of row padding, 40 for the icon
 * and 12 of gap. A change to one of these needs a change to the divider.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  sheet: { paddingHorizontal: 16, paddingTop: 20, gap: 12 },
  title: { fontSize: 17, fontWeight: '700', textAlign: 'center', marginBottom: 4 },
  card: { borderRadius: 16, overflow: 'hidden' },
  row: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
  },
  disabled: { opacity: 0.5 },
  name: { flex: 1, fontSize: 16, fontWeight: '500' },
  divider: { height: StyleSheet.hairlineWidth, marginLeft: 68 },
  cancel: { minHeight: 52, borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
  cancelText: { fontSize: 16, fontWeight: '600' },
});
