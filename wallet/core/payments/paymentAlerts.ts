import { t } from '@/foundation/i18n/texts';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { myId, whileSignedIn } from '@/foundation/session/perAccount';
import type { ThemedAlertRequest } from '@/foundation/ui/alerts/alertQueue';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import {
  advancePayment,
  amountsOf,
  logWalletFailure,
  whenPaymentsResolved,
  type FoundPayment,
  type Payment,
} from './payments';
import { noteDoubted, noteTold, unseenPayments, type SentPayment } from './sentPayments';
import { isMade, isUnsure } from './standing';

interface Notice {
  onRead?(): void;
  /** Closes the notice once it is no longer true. */
  until?: Promise<void>;
}

/**
 * Shows a notice about a payment with a link to the wallet's history; it has to be confirmed, so that nobody pays again
 * unaware.
 */
export function alertWithHistoryLink(
  message: string,
  { onRead, until }: Notice = {},
): ThemedAlertRequest {
  const isHere = whileSignedIn();
  const openHistory = () => {
    onRead?.();
    // Above the page that has paid, so that the way back leads there.
    if (isHere()) navigationRef.navigate('WalletTransactionHistory');
  };
  const buttons = [
    { text: t('common.confirm'), onPress: onRead },
    { text: t('wallet.actionHistory'), onPress: openHistory },
  ];
  const notice = { message, buttons, cancelable: false, until };
  showThemedAlert(notice);
  return notice;
}

/**
 * Tells the payer that payments have gone out, of which they may not know; in place of an earlier notice, if given.
 * Whoever is paying again also reads that this wasn't done.
 */
export function alertSentPayments(
  sent: readonly Pick<SentPayment, 'state' | 'amount'>[],
  isPayingAgain: boolean,
  replaces?: ThemedAlertRequest,
): void {
  const amounts = sent
    .map(({ amount }) => amount)
    .filter(Boolean)
    .join(', ');
  showThemedAlert({
    title: t('assets.earlierPaymentTitle'),
    message: isPayingAgain ? t('assets.earlierPaymentSent', { amounts }) : amounts,
    buttons: [{ text: t('common.confirm'), onPress: () => noteTold(sent, 'sent') }],
    cancelable: false,
    replaces,
  });
}

/**
 * Tells the payer that payments may or may not have been sent; repeated at the next chance until it is read. Should one
 * turn out to be sent while the notice is open, the notice says so instead: the payer may be about to pay again.
 */
export function alertUnsurePayments(unsure: readonly FoundPayment[], isPayingAgain = false): void {
  const me = myId();
  if (!me || unsure.length === 0) return;
  const amounts = amountsOf(unsure);
  const message = amounts ? t('assets.paymentUnsure', { amounts }) : t('walletError.resultUnknown');
  const states = unsure.flatMap(({ found }) => found.state ?? []);
  noteDoubted(states);
  const isHere = whileSignedIn();
  const isOpen = ({ standing, state }: Payment) =>
    states.includes(state ?? '') && (isUnsure(standing) || isMade(standing));
  const correct = async () => {
    const sent = (await unseenPayments()).filter(({ state }) => states.includes(state));
    if (isHere() && sent.length) alertSentPayments(sent, isPayingAgain, notice);
  };
  const notice: ThemedAlertRequest = alertWithHistoryLink(message, {
    onRead() {
      for (const { payments, found } of unsure) {
        advancePayment(payments, found, { type: 'told' }, me).catch(
          logWalletFailure('noting what was read'),
        );
      }
    },
    until: whenPaymentsResolved(isOpen).then(correct),
  });
}
