/*
 * Leads the user through adding a wallet: first the choice of an app, then, for OKX and
 * TokenPocket, a page with an optional address. Both pages end in the same run, which hands over
 * to bindWallet and shows its progress or its error. The user can cancel while a run is still
 * waiting for another app, so each run carries a check of whether it is still the newest, and a
 * run that has been overtaken may no longer change the page. Leaving by success or by cancel
 * resets the form.
 */
import { useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { isValidEvmAddress } from '@/foundation/api/wallet/tokens';
import { errorText } from '@/foundation/errors/errorText';
import { latestOnly } from '@/foundation/flow/latestOnly';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { bindWallet, cancelBinding } from '@/wallet/core/binding/bindWallet';
import { clearOkxConnectAttempt } from '@/wallet/core/handoff/okxConnectReturn';
import { isWalletUserRejected } from '@/wallet/core/walletError';

import type { WalletPickerChoice } from './WalletBrandIcon';
import { WalletChoices, type WalletChoice } from './WalletPickerSheet';

interface AddWalletSheetProps {
  visible: boolean;
  onClose: () => void;
}

/** Undefined when the wallet was added; else the error text, which is empty after the user has cancelled. */
async function addWallet(
  brand: WalletChoice,
  address: string,
  isWanted: () => boolean,
  onProved: () => void,
): Promise<string | undefined> {
  try {
    // Gets the check itself and not its present value, so that it can be asked again after a wait.
    await bindWallet(brand, address, isWanted, onProved);
    return undefined;
  } catch (error) {
    // A refusal by the user is no error to report: the empty text ends the busy state and keeps
    // the sheet open with no message.
    return isWalletUserRejected(error) ? '' : errorText(error, 'wallet.actionFailed');
  }
}

/** Adds a wallet from another app: the user chooses the app and the address. */
export function AddWalletSheet({ visible, onClose }: AddWalletSheetProps) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  // Null shows the choice of apps, and a brand shows the address page. It stays null for wallets
  // that connect by a session.
  const [brand, setBrand] = useState<WalletPickerChoice | null>(null);
  const [address, setAddress] = useState('');
  const [isBusy, setBusy] = useState(false);
  // True once bindWallet has called back with the proof; the status line then changes from asking
  // the wallet to submitting.
  const [isProved, setProved] = useState(false);
  const [failure, setFailure] = useState('');
  // A cancelled hand-off may still end, and must not affect the next one.
  const [runs] = useState(latestOnly);

  // Runs one attempt from start to end, for either page. The order matters after the wait: the
  // success toast comes before the check for a newer run, and changes to the page come after it.
  const begin = async (chosen: WalletChoice) => {
    // An empty field is allowed and goes on as an empty text; only a text that has been typed must
    // be a valid address. Nothing has started at this point, so there is nothing to undo.
    if (address.trim() && !isValidEvmAddress(address))
      return setFailure(t('wallet.invalidAddress'));
    // Makes this run the newest, which turns the checks held by earlier runs false.
    const isNewest = runs.begin();
    setFailure('');
    setBusy(true);
    setProved(false);
    // The proof can arrive after a cancel, and must not then change the status of a later run.
    const onProved = () => isNewest() && setProved(true);
    const problem = await addWallet(chosen, address.trim(), isNewest, onProved);
    // Also told to whoever has cancelled after the wallet had signed: it is added all the same.
    if (problem === undefined) showToast({ type: 'success', text1: t('wallet.importSuccess') });
    // After a cancel the form has already been reset, perhaps even filled again, so this run
    // leaves it alone. An error from such a run is dropped as well.
    if (!isNewest()) return;
    setBusy(false);
    // Compared with undefined because an empty text also means that no wallet was added; testing
    // for truth would close the sheet after a refusal.
    if (problem !== undefined) return setFailure(problem);
    leave();
  };
  // Shared by success and cancel. The component can stay mounted while hidden, so the fields are
  // emptied here, or the next opening would show the old ones.
  const leave = () => {
    setBrand(null);
    setAddress('');
    setFailure('');
    void clearOkxConnectAttempt();
    onClose();
  };
  // The run is outdated first, so that whatever cancelBinding makes it return no longer reaches
  // the page. Busy is cleared here because the outdated run stops before its own reset.
  const cancel = () => {
    runs.cancel();
    if (isBusy) cancelBinding();
    setBusy(false);
    leave();
  };
  // The old error is removed at once, since both pages show the same one.
  const choose = (choice: WalletChoice) => {
    setFailure('');
    // These connect by a session, and ask for the account themselves.
    if (choice === 'binance' || choice === 'elsewhere') void begin(choice);
    else setBrand(choice);
  };

  const problem = failure ? (
    <Text role="alert" style={common.dangerText}>
      {failure}
    </Text>
  ) : null;
  const cancelButton = (
    <Button kind="outline" label={t('common.cancel')} onPress={cancel} style={styles.button} />
  );
  // Session wallets are also awaited on this page, with the rows disabled, and their errors appear
  // below the list.
  if (!brand) {
    return (
      <Sheet
        visible={visible}
        onClose={cancel}
        title={t('loginAlert.walletPickerTitle')}
        footer={<View style={styles.buttons}>{cancelButton}</View>}
      >
        <WalletChoices showBinance busy={isBusy} onSelect={choose} />
        {problem}
      </Sheet>
    );
  }
  const isOkx = brand === 'okx';
  // For OKX the status depends on the field: with an address the wallet is asked to sign, and
  // without one to bind.
  const askingOkx = address.trim() ? 'wallet.importStatusSign' : 'wallet.importStatusBind';
  const asking = isOkx ? askingOkx : 'wallet.importStatusOpenWallet';
  return (
    <Sheet
      visible={visible}
      onClose={cancel}
      title={t('wallet.importWallet')}
      footer={
        <View style={styles.buttons}>
          {cancelButton}
          <Button
            label={t(isOkx ? 'wallet.importConfirm' : 'wallet.importConfirmTp')}
            loading={isBusy}
            onPress={() => void begin(brand)}
            style={styles.named}
          />
        </View>
      }
    >
      <Text style={common.subText}>
        {t(isOkx ? 'wallet.importOkxHint' : 'wallet.importTpHint')}
      </Text>
      <TextInput
        aria-label={t('wallet.importAddressPlaceholder')}
        autoCapitalize="none"
        autoCorrect={false}
        editable={!isBusy}
        placeholder={t('wallet.importAddressPlaceholder')}
        placeholderTextColor={StyleSheet.flatten(common.subText).color}
        value={address}
        onChangeText={setAddress}
        onSubmitEditing={() => void begin(brand)}
        style={common.inputField}
      />
      {/* Hidden, not removed: the page must not move while the wallet's window lies over it. */}
      <Text aria-hidden={!isBusy} style={[common.subText, !isBusy && styles.unseen]}>
        {t(isProved ? 'wallet.importStatusBindSubmit' : asking)}
      </Text>
      {problem}
    </Sheet>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: 10 },
  button: { flex: 1 },
  // The wallet's name needs the room.
  named: { flex: 2 },
  unseen: { opacity: 0 },
});
