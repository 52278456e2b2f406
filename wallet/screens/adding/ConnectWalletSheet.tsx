/*
 * Shows how far a wallet connection has come and lets the user act on it. The state lives in the
 * connectionStep store, not here: null hides the sheet, a step with `wallets` offers a list, and a
 * step with `wallet` shows a loading sign until its code arrives and then the QR code. Closing and
 * cancelling both go to cancelWalletConnection, so the sheet disappears only when the store
 * changes.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { fixedColors } from '@/foundation/theme/tokens';
import { Button } from '@/foundation/ui/Button';
import { ListGroup } from '@/foundation/ui/ListRow';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { LoadingState } from '@/foundation/ui/page/EmptyState';
import { SvgQrCode } from '@/foundation/ui/SvgQrCode';
import { showToast } from '@/foundation/ui/toasts/toasts';
import type { SessionWallet, WalletCode } from '@/platform/wallets/sessionWallets.types';
import { cancelWalletConnection, connectionStep } from '@/wallet/core/walletSession';
import { WalletRow } from './WalletPickerSheet';

/** The way to a wallet that has no page of ours: which one, and a code where it is on another device. */
export function ConnectWalletSheet() {
  const t = useTexts();
  const step = useStore(connectionStep);
  // The two kinds of step are told apart by the key they have. During the choice both values are
  // undefined, which gives the general title and leaves out the lower part.
  const wallet = step && 'wallet' in step ? step.wallet : undefined;
  const code = step && 'wallet' in step ? step.code : undefined;
  // A missing way to open, or a result that is not truthy, ends in the same toast. After a success
  // nothing is done here: the sheet waits for the next step from the store.
  const openHere = async () => {
    if (!(await code?.openHere?.())) showToast({ type: 'error', text1: t('walletSession.noApp') });
  };
  // A wallet without a name is titled as one elsewhere. In the list the position is the key, since
  // names can be missing; a brand brings its own picture, a mere name gets the wallet icon, and a
  // nameless entry the QR icon.
  return (
    <Sheet
      visible={step !== null}
      onClose={cancelWalletConnection}
      title={wallet ? (wallet.name ?? t('walletSession.elsewhere')) : t('walletSession.choose')}
      footer={
        <View style={styles.buttons}>
          <Button
            kind="outline"
            label={t('common.cancel')}
            onPress={cancelWalletConnection}
            style={styles.button}
          />
          {code?.openHere && (
            <Button
              kind="tonal"
              label={t('walletSession.openHere')}
              onPress={() => void openHere()}
              style={styles.button}
            />
          )}
        </View>
      }
    >
      {step && 'wallets' in step && (
        <ListGroup>
          {step.wallets.map((one, place) => (
            <WalletRow
              key={place}
              brand={one.brand}
              icon={one.brand ? undefined : one.name ? 'wallet-outline' : 'qr-code-outline'}
              name={one.name ?? t('walletSession.elsewhere')}
              onPress={() => step.choose(one)}
            />
          ))}
        </ListGroup>
      )}
      {wallet && <WayToWallet wallet={wallet} code={code} />}
    </Sheet>
  );
}

/**
 * Draws the part for a chosen wallet. The text depends on two things: whether the wallet has a
 * name, and whether its code can also be opened on this device.
 */
function WayToWallet({ wallet: { name }, code }: { wallet: SessionWallet; code?: WalletCode }) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  // The wallet is known before its code is, so this state is a normal stage of connecting.
  if (!code) return <LoadingState />;
  const wallet = name ?? '';
  // Only a named wallet whose code offers openHere gets the text about scanning elsewhere. A name
  // alone gives "scan with" that wallet, and no name gives the plain text, even where openHere
  // exists.
  const isMissing = name && code.openHere;
  return (
    <View style={styles.way}>
      <Text style={[common.bodyText, styles.centred]}>
        {isMissing
          ? t('walletSession.scanElsewhere', { wallet })
          : name
            ? t('walletSession.scanWith', { wallet })
            : t('walletSession.scan')}
      </Text>
      <View role="img" aria-label={t('walletSession.code')} style={styles.code}>
        <SvgQrCode value={code.text} size={240} />
      </View>
    </View>
  );
}

/**
 * The white padding also gives the code a quiet margin, which scanners need to find its edges.
 */
const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: 10 },
  button: { flex: 1 },
  way: { alignItems: 'center', gap: 16, paddingVertical: 4 },
  centred: { textAlign: 'center' },
  // Light in both themes, so that cameras can read it.
  code: { padding: 12, borderRadius: 16, backgroundColor: fixedColors.white },
});
