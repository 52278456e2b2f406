import { queryOptions } from '@tanstack/react-query';
import { confirmTransfer, ingestTransfer } from '@/foundation/api/wallet/transactions';
import { AppError } from '@/foundation/errors/appError';
import { t } from '@/foundation/i18n/texts';
import { createOutbox, isWorthAnotherTry } from '@/foundation/outbox/outbox';
import { singleFlight } from '@/foundation/flow/singleFlight';
import { queryClient } from '@/foundation/query/queryClient';
import { myId, whileSignedIn } from '@/foundation/session/perAccount';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { logWalletFailure } from '@/wallet/core/payments/payments';
import { chainAnswerQuery } from '@/wallet/core/chain/chainVerdict';
import { sentTransfer, type SentTransfer } from './sentTransfer';
import { walletKey } from '@/foundation/api/wallet/walletCalls';

/** Fails with a reason to try again while there is no connection. */
type TellPeer = (transfer: SentTransfer) => Promise<void>;
let tellPeer: TellPeer | undefined;

/** Registers the sender of chat cards about transfers, which belongs to a folder above this one. */
export function onTransferSent(tell: TellPeer): undefined {
  tellPeer = tell;
  // The outbox may have tried before the chat was ready: reports that an earlier run has left are sent again.
  void resumeReports();
}

/** Hashes of payments whose card the chat has, in this run of the app. */
const shown = new Set<string>();
/** Hashes of payments whose card the chat has refused. */
const refused = new Set<string>();

/** Tells the payer that the transfer succeeded but its card was refused. Fails until the chain has the transfer. */
async function tellRefusedCard(sent: SentTransfer): Promise<void> {
  const answer = chainAnswerQuery(sent, sent.sentAt);
  const verdict = await queryClient.fetchQuery({ ...answer, staleTime: 0 });
  if (verdict === 'forgotten') return;
  if (typeof verdict === 'string') throw new AppError('notBegun');
  if (!verdict.hasSucceeded) return;
  showToast({ type: 'error', text1: t('assets.transferChatNotifyFailed') });
}

/** The payment's own record and a stored report of it may ask for its card at the same time. */
const sendCardOnce = singleFlight(
  async (sent: SentTransfer): Promise<void> => {
    const { txHash, peerUserId, replaces } = sent;
    // A payment that its wallet has sent anew already has its card.
    if (!peerUserId || replaces || shown.has(txHash)) return;
    // Right after the start the chat can't send cards yet; without a card the receiver would never hear of the transfer.
    if (!tellPeer) throw new AppError('notBegun');
    try {
      if (!refused.has(txHash)) await tellPeer(sent);
    } catch (error) {
      // The card is sent again once there is a connection.
      if (isWorthAnotherTry(error)) throw error;
      logWalletFailure('chat card')(error);
      refused.add(txHash);
    }
    if (refused.has(txHash)) await tellRefusedCard(sent);
    shown.add(txHash);
  },
  ({ txHash }) => txHash,
);

async function reportToAll(sent: SentTransfer, isHere: () => boolean): Promise<void> {
  const { from, toAddress, chainId, txHash, replaces, amount, symbol, tokenAddress } = sent;
  const names = { from, fromAddress: from, toAddress, chainId, txHash };
  const record = {
    ...names,
    amount,
    symbol,
    ...(tokenAddress && { tokenAddress }),
    ...(replaces && { replacedTxHash: replaces }),
  };
  const unreported = await ingestTransfer(record).then(
    () => undefined,
    (error: unknown) => error ?? new Error('refused'),
  );
  // The payer may have signed out meanwhile: another account must not send their card.
  if (!isHere()) throw new AppError('signedOut');
  await sendCardOnce(sent);
  // The outbox keeps the transfer until the wallet's history has it.
  if (unreported && isWorthAnotherTry(unreported)) throw unreported;
  if (unreported) logWalletFailure('report')(unreported);
  await confirmTransfer(txHash, chainId).catch(() => undefined);
  await queryClient.invalidateQueries({ queryKey: walletKey });
}

const unreportedTransfers = createOutbox<SentTransfer>({
  record: 'vorna_untold_transfers',
  listName: 'transfers',
  item: sentTransfer,
  keyOf: ({ txHash }) => txHash,
  send: reportToAll,
  onChange: () =>
    void queryClient.invalidateQueries({ queryKey: unreportedTransfersQuery.queryKey }),
});

/**
 * Reports a payment that is made to the wallet's history and to its receiver; a failure here changes nothing about the
 * payment. Resolves once the report is stored: after a restart it is sent again.
 */
export async function reportTransfer(sent: Omit<SentTransfer, 'sentAt'>): Promise<void> {
  const transfer = { ...sent, sentAt: Date.now() };
  try {
    await unreportedTransfers.put(transfer, sent.userId);
  } catch (error) {
    logWalletFailure('note')(error);
    // The report couldn't be stored: the payment's own record stays until the report has succeeded.
    if (myId() !== sent.userId) throw new AppError('signedOut');
    await reportToAll(transfer, whileSignedIn());
  }
}

/** Sends the reports that an earlier run of the app has left. */
export const resumeReports = (): Promise<void> => unreportedTransfers.send();

/** The user's transfers that the wallet's history doesn't have yet, the newest first. */
export const unreportedTransfersQuery = queryOptions({
  queryKey: [...walletKey, 'untoldTransfers'],
  queryFn: async () => (await unreportedTransfers.waiting()).reverse(),
});
