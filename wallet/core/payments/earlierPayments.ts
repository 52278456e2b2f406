import { AppError } from '@/foundation/errors/appError';
import { t } from '@/foundation/i18n/texts';
import { PermanentlyRefusedError } from '@/foundation/outbox/outbox';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { isSameAddress } from '../activeWallet';
import { WalletError } from '../walletError';
import { UnconfirmedPaymentError } from './payerConfirmation';
import { checkFollowedPayments } from './followedPayments';
import { alertUnsurePayments, alertWithHistoryLink } from './paymentAlerts';
import {
  amountsOf,
  activePaymentStates,
  findPayments,
  type FoundPayment,
  type Payment,
} from './payments';
import { isUnsure } from './standing';
import { searchWalletHistories } from './walletAnswers';

/** Sends what waits; gives what has gone out by that, and why the rest has not. */
async function sendEarlier(inTheWay: readonly FoundPayment[]) {
  const sent: FoundPayment[] = [];
  let failure: unknown;
  for (const { payments, found } of inTheWay) {
    try {
      await payments.deliver(found);
      sent.push({ payments, found });
    } catch (error) {
      // Of one that is refused for good, its payer has read so.
      if (!(error instanceof PermanentlyRefusedError)) failure = error;
    }
  }
  return { sent, failure };
}

/**
 * Before each payment. The next one from the same wallet would take the place on the chain of one that is still to be
 * sent, and one of the two would be lost. And whoever pays again because an earlier payment seems not to have gone out
 * must know that it has, or may have: they read so, and decide at their next tap. Then it is "cancelled".
 */
export async function finishEarlierPayments(next: { from: string; chainId: string }) {
  // Their pages are closed. What a silent wallet has done with them may stand in its history.
  activePaymentStates.clear();
  const isInTheWay = ({ from, chainId = next.chainId, standing }: Payment) =>
    standing.step === 'signed' && chainId === next.chainId && isSameAddress(from, next.from);
  const { sent, failure } = await sendEarlier(await findPayments(isInTheWay));
  const made = [...sent, ...(await searchWalletHistories())];
  if (made.length) {
    showThemedAlert({
      title: t('assets.earlierPaymentTitle'),
      message: t('assets.earlierPaymentSent', { amounts: amountsOf(made) }),
    });
    throw new WalletError('cancelled');
  }
  // Its payer has the question before them, and answers that first.
  if (failure instanceof UnconfirmedPaymentError) throw new WalletError('cancelled');
  if (failure) throw new AppError('unfinished', 'assets.transferUnfinished');
  const { hasArrived, missing, onRead } = await checkFollowedPayments(next);
  if (hasArrived) throw new WalletError('cancelled');
  if (missing.length) {
    alertWithHistoryLink(t('assets.paymentUnsure', { amounts: missing.join(', ') }), { onRead });
    throw new WalletError('cancelled');
  }
  const unsure = await findPayments(({ standing }) => isUnsure(standing));
  if (unsure.length === 0) return;
  alertUnsurePayments(unsure);
  throw new WalletError('cancelled');
}
