import { AppError } from '@/foundation/errors/appError';
import { t } from '@/foundation/i18n/texts';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { myId, whileHere } from '@/foundation/session/perAccount';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { isSameAddress } from '../activeWallet';
import { LATE_PAYMENT_MS } from '../handoff/handoff';
import { WalletError } from '../walletError';
import { changeUnsigned, findPayments, isUnsure, warn, type Found, type Payment } from './payments';

/** Nobody may pay again without having read this, and the wallet's history says more. */
export function tellToLook(message: string, onRead?: () => void): void {
  const isHere = whileHere();
  const look = () => {
    onRead?.();
    // Above the page that has paid, so that the way back leads there.
    if (isHere()) navigationRef.navigate('WalletTransactionHistory');
  };
  const buttons = [
    { text: t('common.confirm'), onPress: onRead },
    { text: t('wallet.actionHistory'), onPress: look },
  ];
  showThemedAlert({ message, buttons, cancelable: false });
}

/** Says of payments that nobody knows whether they were sent; again at the next chance, until that is read. */
export function tellUnsure(unsure: readonly Found[]): void {
  const me = myId();
  if (!me || unsure.length === 0) return;
  const amounts = unsure.map(({ payments, found }) => payments.amountOf(found)).filter(Boolean);
  const message = amounts.length
    ? t('assets.paymentUnsure', { amounts: amounts.join(', ') })
    : t('walletError.resultUnknown');
  tellToLook(message, () => {
    for (const { payments, found } of unsure) {
      const told = changeUnsigned(payments, found.state, (one) => ({ ...one, isTold: true }), me);
      told.catch(warn('noting what was read'));
    }
  });
}

/**
 * Before each payment. The next one from the same wallet would take the place on the chain of one that is still to be
 * sent, and one of the two would be lost. And whoever may have paid already reads so first: then it is "cancelled".
 */
export async function finishEarlierPayments(next: { from: string; chainId: string }) {
  const isInTheWay = ({ from, chainId = next.chainId, signedTx, txHash }: Payment) =>
    !!signedTx && !txHash && chainId === next.chainId && isSameAddress(from, next.from);
  const inTheWay = await findPayments(isInTheWay);
  for (const payments of new Set(inTheWay.map((one) => one.payments))) await payments.send();
  // Whoever has waited for long may pay all the same: if the earlier one is refused then, its payer reads so.
  const isAwaited = (one: Payment) =>
    isInTheWay(one) && Date.now() - one.createdAt < LATE_PAYMENT_MS;
  if (inTheWay.length && (await findPayments(isAwaited)).length) {
    throw new AppError('unfinished', 'assets.transferUnfinished');
  }
  const unsure = await findPayments(isUnsure);
  if (unsure.length === 0) return;
  tellUnsure(unsure);
  throw new WalletError('cancelled');
}
