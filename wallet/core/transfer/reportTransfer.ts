import { queryOptions } from '@tanstack/react-query';
import { confirmTransfer, ingestTransfer } from '@/foundation/api/wallet/transactions';
import { AppError } from '@/foundation/errors/appError';
import { t } from '@/foundation/i18n/texts';
import { createOutbox, isWorthAnotherTry } from '@/foundation/outbox/outbox';
import { queryClient } from '@/foundation/query/queryClient';
import { myId, whileHere } from '@/foundation/session/perAccount';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { logWalletFailure } from '../payments/payments';
import { chainAnswerQuery } from './chainVerdict';
import { sentTransfer, type SentTransfer } from './sentTransfer';
import { walletKey } from '@/foundation/api/wallet/walletCalls';

/** Fails with a reason to try again where there was no line. */
type TellPeer = (transfer: SentTransfer) => Promise<void>;
let tellPeer: TellPeer | undefined;

/** The chat's card about a transfer belongs to a room above this one. */
export function onTransferSent(tell: TellPeer): undefined {
  tellPeer = tell;
  // What an earlier run has left may have been looked at already.
  void resumeReports();
}

/** Payments whose card the chat has, in this run of the app. */
const shown = new Set<string>();
/** And those whose card it has refused. */
const refused = new Set<string>();

/** That a payment has succeeded is said once it has: fails until the chain knows. */
async function tellRefusedCard(sent: SentTransfer): Promise<void> {
  const answer = chainAnswerQuery(sent, sent.sentAt);
  const verdict = await queryClient.fetchQuery({ ...answer, staleTime: 0 });
  if (verdict === 'forgotten') return;
  if (typeof verdict === 'string') throw new AppError('notBegun');
  if (!verdict.hasSucceeded) return;
  showToast({ type: 'error', text1: t('assets.transferChatNotifyFailed') });
}

async function sendCardOnce(sent: SentTransfer): Promise<void> {
  const { txHash, peerUserId, replaces } = sent;
  // What a wallet sends anew has its card already.
  if (!peerUserId || replaces || shown.has(txHash)) return;
  // Right after the start nobody writes cards yet; without one its receiver would never hear of it.
  if (!tellPeer) throw new AppError('notBegun');
  try {
    if (!refused.has(txHash)) await tellPeer(sent);
  } catch (error) {
    // It goes out by itself once there is a line.
    if (isWorthAnotherTry(error)) throw error;
    logWalletFailure('chat card')(error);
    refused.add(txHash);
  }
  if (refused.has(txHash)) await tellRefusedCard(sent);
  shown.add(txHash);
}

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
  // Once they have signed out, nobody else's session may speak for them.
  if (!isHere()) throw new AppError('signedOut');
  await sendCardOnce(sent);
  // Until the wallet's history has it, the device is the only one that knows.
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
 * Tells everybody of a payment that is made; what fails from here on changes nothing about that. Resolves
 * once it is noted, so that whoever has closed the app by then is told for at its next start.
 */
export async function reportTransfer(sent: Omit<SentTransfer, 'sentAt'>): Promise<void> {
  const transfer = { ...sent, sentAt: Date.now() };
  try {
    await unreportedTransfers.put(transfer, sent.userId);
  } catch (error) {
    logWalletFailure('note')(error);
    // Then the payment's own note has to stay until everybody has heard.
    if (myId() !== sent.userId) throw new AppError('signedOut');
    await reportToAll(transfer, whileHere());
  }
}

/** Tells what an earlier run of the app had no time for. */
export const resumeReports = (): Promise<void> => unreportedTransfers.send();

/** What the wallet's history can't know yet, the newest first. */
export const unreportedTransfersQuery = queryOptions({
  queryKey: [...walletKey, 'untoldTransfers'],
  queryFn: async () => (await unreportedTransfers.waiting()).reverse(),
});
