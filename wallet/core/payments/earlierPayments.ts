import { AppError } from '@/foundation/errors/appError';
import { t } from '@/foundation/i18n/texts';
import { PermanentlyRefusedError } from '@/foundation/outbox/outbox';
import { isSameAddress } from '@/wallet/core/activeWallet';
import { WalletError } from '@/wallet/core/walletError';
import { UnconfirmedPaymentError } from './payerConfirmation';
import { checkFollowedPayments } from './followedPayments';
import { alertSentPayments, alertUnsurePayments, alertWithHistoryLink } from './paymentAlerts';
import { activePaymentStates, findPayments, type FoundPayment, type Payment } from './payments';
import { noteDoubted, unseenPayments } from './sentPayments';
import { isUnsure } from './standing';
import { searchWalletHistories } from './walletAnswers';

/** Sends signed payments that still wait; returns those that went out, and the error of the last that didn't. */
async function sendEarlier(inTheWay: readonly FoundPayment[]) {
  const sent: FoundPayment[] = [];
  let failure: unknown;
  for (const { payments, found } of inTheWay) {
    try {
      await payments.deliver(found);
      sent.push({ payments, found });
    } catch (error) {
      // The payer has already been told of a payment that is refused for good.
      if (!(error instanceof PermanentlyRefusedError)) failure = error;
    }
  }
  return { sent, failure };
}

/**
 * Runs before each payment. An unsent payment from the same wallet goes first: both would take the same nonce, and one
 * would be lost. And users who pay again because an earlier payment seems lost are told when it was sent, or may have
 * been; this one then ends as "cancelled", and they decide at their next tap.
 */
export async function finishEarlierPayments(
  next: { from: string; chainId: string } & Pick<Payment, 'purpose'>,
) {
  // The pages of earlier payments are closed, so those without an answer are searched for in the wallet's history.
  activePaymentStates.clear();
  // One that goes out during this check may be the one that its payer takes for lost.
  const open = await findPayments(({ standing }) => isUnsure(standing));
  noteDoubted(open.flatMap(({ found }) => found.state ?? []));
  const isInTheWay = ({ from, chainId = next.chainId, standing }: Payment) =>
    standing.step === 'signed' && chainId === next.chainId && isSameAddress(from, next.from);
  const { sent, failure } = await sendEarlier(await findPayments(isInTheWay));
  const made = [...sent, ...(await searchWalletHistories())];
  if (made.length) {
    const named = made.map(({ payments, found }) => ({
      state: found.state ?? '',
      amount: payments.amountOf(found),
    }));
    alertSentPayments(named, true);
    throw new WalletError('cancelled');
  }
  // The payer is being asked whether to send the earlier payment, and answers that first.
  if (failure instanceof UnconfirmedPaymentError) throw new WalletError('cancelled');
  if (failure) throw new AppError('unfinished', 'assets.transferUnfinished');
  const { hasArrived, missing, onRead } = await checkFollowedPayments(next.chainId);
  if (hasArrived) throw new WalletError('cancelled');
  if (missing.length) {
    alertWithHistoryLink(t('assets.paymentUnsure', { amounts: missing.join(', ') }), { onRead });
    throw new WalletError('cancelled');
  }
  const unsure = await findPayments(({ standing }) => isUnsure(standing));
  if (unsure.length) {
    alertUnsurePayments(unsure, true);
    throw new WalletError('cancelled');
  }
  const unseen = await unseenPayments(next.purpose);
  if (unseen.length === 0) return;
  alertSentPayments(unseen, true);
  throw new WalletError('cancelled');
}
