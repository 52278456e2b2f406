/*
 * Shows a dialog that either takes a Solana address and binds it for payouts, or displays the
 * address already bound. The form keeps the typed text and checks it, while the modal owns the
 * binding action, its current step and its failure text. A submitted address goes to
 * bindPayoutWallet, which reports its steps back through setStep. Success closes the dialog with a
 * toast; failure leaves it open with the error under the field.
 */
import { Image } from 'expo-image';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import payoutWallet from '@/assets/task-center/payout-wallet.svg';
import { t as say, useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { Dialog } from '@/foundation/ui/layers/Dialog';
import { Tappable } from '@/foundation/ui/Tappable';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction } from '@/foundation/ui/useAction';
import { readClipboard } from '@/platform/device/clipboard';
import { cancelBinding } from '@/wallet/core/binding/bindWallet';
import { clearOkxConnectAttempt } from '@/wallet/core/handoff/okxConnectReturn';
import { reserveWindowForWallet } from '@/wallet/core/handoff/walletApps';
import {
  bindingErrorText,
  bindPayoutWallet,
  isSolanaAddress,
  normalizeAddressInput,
} from './bindPayoutWallet';

interface BindSolanaWalletModalProps {
  visible: boolean;
  /**
   * Null or an empty string leads to the form; an address leads to the read-only view.
   */
  boundAddress: string | null;
  onClose(): void;
}

/** Binds the wallet for payouts, which can be done once; later only shows it. */
export function BindSolanaWalletModal({ visible, ...props }: BindSolanaWalletModalProps) {
  // Holds a text key rather than finished text, so the form translates it when it renders. It is
  // undefined when no binding runs.
  const [step, setStep] = useState<PlainTextKey>();
  // The error of the last attempt. It goes away when the text changes, a new attempt starts or the
  // dialog is closed.
  const [failure, setFailure] = useState('');
  useEffect(() => {
    // Runs at each opening, before the user can submit, so that a connection attempt left from
    // earlier does not mix with the new one.
    if (visible) void clearOkxConnectAttempt();
  }, [visible]);
  // The first function is the whole attempt; whatever it throws lands in the second, which brings
  // the form back to a state where the user can try again.
  const binding = useAction(
    async (address: string) => {
      setFailure('');
      const release = reserveWindowForWallet({ bindSource: 'okx' });
      // The reservation is made before the binding starts and is released by finally on success
      // and on failure alike. An error still passes through to the handler below.
      await bindPayoutWallet(address, setStep).finally(release);
      // Reached only when the binding went through. The step has to be cleared here too, as the
      // error handler does not run in this case.
      setStep(undefined);
      showToast({ type: 'success', text1: say('taskCenter.settlement.bindSuccess') });
      props.onClose();
    },
    (error) => {
      setStep(undefined);
      // The dialog stays open, so the user can read the reason and submit the same address again.
      setFailure(bindingErrorText(error));
    },
  );
  // The next opening shows no old error.
  const close = () => {
    setFailure('');
    props.onClose();
  };
  return (
    <Dialog visible={visible} isLocked={binding.isRunning} onClose={close}>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        contentContainerStyle={styles.content}
      >
        {props.boundAddress ? (
          <Bound address={props.boundAddress} onClose={close} />
        ) : (
          <Form
            step={step}
            failure={failure}
            isRunning={binding.isRunning}
            onChange={() => setFailure('')}
            onSubmit={(address) => void binding.run(address)}
            onClose={close}
          />
        )}
      </ScrollView>
    </Dialog>
  );
}

/**
 * The part that both views share, from the title down to the label of the address. The flag picks
 * the badge, its colours and the subtitle.
 */
function Head({ isBound }: { isBound: boolean }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { v9 } = theme;
  return (
    <>
      <View style={styles.title}>
        <Text role="heading" style={common.titleMd}>
          {t('taskCenter.settlement.bindTitle')}
        </Text>
        <Text
          style={[
            common.subText,
            styles.badge,
            isBound
              ? { color: v9.income, backgroundColor: v9.incomeSoft }
              : { color: v9.textTitle, backgroundColor: v9.outgoSoft },
          ]}
        >
          {t(isBound ? 'taskCenter.settlement.badgeBound' : 'taskCenter.settlement.badgeUnbound')}
        </Text>
      </View>
      <Text style={common.subText}>
        {t(
          isBound
            ? 'taskCenter.settlement.boundReadonlySubtitle'
            : 'taskCenter.settlement.bindSubtitle',
        )}
      </Text>
      <Image aria-hidden source={payoutWallet} style={styles.picture} />
      <Text style={common.fieldLabel}>{t('taskCenter.settlement.addressLabel')}</Text>
    </>
  );
}

/**
 * Offers no way to change the address; the text can be selected, so that it can be copied.
 */
function Bound({ address, onClose }: { address: string; onClose(): void }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <>
      <Head isBound />
      <Text selectable style={[common.bodyText, styles.box, { backgroundColor: theme.v9.bgField }]}>
        {address}
      </Text>
      <Text style={common.subText}>{t('taskCenter.settlement.rebindNotSupported')}</Text>
      <Button block label={t('taskCenter.settlement.gotIt')} onPress={onClose} />
    </>
  );
}

/**
 * The form keeps just its text. Progress and errors come from the modal, because the action that
 * causes them lives there.
 */
interface FormProps {
  step: PlainTextKey | undefined;
  failure: string;
  isRunning: boolean;
  /**
   * Called on each edit, so that the modal drops an error that belonged to the former text.
   */
  onChange(): void;
  onSubmit(address: string): void;
  onClose(): void;
}

/**
 * During a binding the field and the paste button are disabled, and the lower button calls
 * cancelBinding instead of closing. The dialog then stays open until the attempt itself ends.
 */
function Form({ step, failure, isRunning, onChange, onSubmit, onClose }: FormProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { v9 } = theme;
  const [text, setText] = useState('');
  // The field keeps the text as typed, while the checks and the submission use this cleaned form.
  // "AB CD" stays so in the field but counts as "ABCD".
  const address = normalizeAddressInput(text);
  // An empty field is not wrong, so a fresh form shows the hint instead of an error. A half-typed
  // address of 20 characters does count as wrong.
  const isWrong = address !== '' && !isSolanaAddress(address);
  // A failed attempt comes before the format check, and an empty result makes the hint appear
  // below.
  const error = failure || (isWrong ? t('taskCenter.settlement.invalidAddress') : '');
  // Typing and pasting both pass through here, so either one clears the old failure.
  const change = (typed: string) => {
    setText(typed);
    onChange();
  };
  const paste = async () => {
    // A clipboard that cannot be read counts as empty, and an empty one leaves the typed text as
    // it is.
    const copied = (await readClipboard().catch(() => '')).trim();
    if (copied) change(copied);
  };
  const submit = () => {
    // Repeats the conditions of the button, because submitting from the keyboard gets here without
    // passing its disabled state.
    if (address && !isWrong && !isRunning) onSubmit(address);
  };
  return (
    <>
      <Head isBound={false} />
      <View style={[common.inputField, styles.field]}>
        <TextInput
          aria-label={t('taskCenter.settlement.addressLabel')}
          placeholder={t('taskCenter.settlement.addressPlaceholder')}
          placeholderTextColor={v9.textSub}
          autoCapitalize="none"
          autoCorrect={false}
          editable={!isRunning}
          // An address is to be read whole before it is bound.
          multiline
          submitBehavior="blurAndSubmit"
          value={text}
          onChangeText={change}
          onSubmitEditing={submit}
          style={[styles.input, { color: v9.textTitle }]}
        />
        <Tappable
          aria-label={t('taskCenter.invite.paste')}
          disabled={isRunning}
          onPress={() => void paste()}
          style={styles.paste}
        >
          <Icon name="clipboard-outline" size={20} color={v9.brandDeep} />
        </Tappable>
      </View>
      <Text aria-live="polite" style={[common.subText, error !== '' && { color: v9.dangerText }]}>
        {error || t('taskCenter.settlement.addressHint')}
      </Text>
      <Text style={[common.subText, styles.box, { backgroundColor: v9.bgPage }]}>
        {t('taskCenter.settlement.bindInfoLine1')}
        {'\n'}
        {t('taskCenter.settlement.bindInfoLine2')}
      </Text>
      <Button
        block
        label={t('taskCenter.settlement.confirmBind')}
        disabled={!address || isWrong}
        loading={isRunning}
        onPress={submit}
      />
      {step && (
        <Text aria-live="polite" style={[common.subText, styles.centred]}>
          {t(step)}
        </Text>
      )}
      <Button
        block
        kind="tonal"
        label={t(isRunning ? 'common.cancel' : 'taskCenter.settlement.maybeLater')}
        onPress={isRunning ? cancelBinding : onClose}
      />
    </>
  );
}

/**
 * The paste area is 44 wide around an icon of 20, which leaves 12 on either side. That is why the
 * field has no right padding of its own.
 */
const styles = StyleSheet.create({
  content: { gap: 12 },
  title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  badge: { paddingHorizontal: 8, paddingVertical: 2, borderRadius: 10, overflow: 'hidden' },
  picture: { alignSelf: 'center', width: 153, height: 100 },
  box: { padding: 12, borderRadius: 12, overflow: 'hidden' },
  field: { flexDirection: 'row', alignItems: 'center', paddingRight: 0 },
  input: {
    flex: 1,
    minWidth: 0,
    paddingHorizontal: 0,
    paddingVertical: 12,
    ...typography.base,
    outlineWidth: 0,
  },
  paste: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  centred: { textAlign: 'center' },
});
