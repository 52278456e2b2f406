import { t } from '@/foundation/i18n/texts';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { myId, whileSignedIn } from '@/foundation/session/perAccount';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import {
  advancePayment,
  amountsOf,
  logWalletFailure,
  whenPaymentsResolved,
  type FoundPayment,
} from './payments';
import { isUnsure } from './standing';

interface Notice {
  onRead?(): void;
  /** Closes the notice once it is no longer true. */
  until?: Promise<void>;
}

/**
 * Shows a notice about a payment with a link to the wallet's history; it has to be confirmed, so that nobody pays again
 * unaware.
 */
export function alertWithHistoryLink(message: string, { onRead, until }: Notice = {}): void {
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
  showThemedAlert({ message, buttons, cancelable: false, until });
}

/** Tells the payer that payments may or may not have been sent; repeated at the next chance until it is read. */
export function alertUnsurePayments(unsure: readonly FoundPayment[]): void {
  const me = myId();
  if (!me || unsure.length === 0) return;
  const amounts = amountsOf(unsure);
  const message = amounts ? t('assets.paymentUnsure', { amounts }) : t('walletError.resultUnknown');
  const states = new Set(unsure.map(({ found }) => found.state));
  alertWithHistoryLink(message, {
    onRead() {
      for (const { payments, found } of unsure) {
        advancePayment(payments, found, { type: 'told' }, me).catch(
          logWalletFailure('noting what was read'),
        );
      }
    },
    until: whenPaymentsResolved(({ standing, state }) => isUnsure(standing) && states.has(state)),
  });
}
