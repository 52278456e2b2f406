import { queryOptions } from '@tanstack/react-query';
import { walletChainsQuery } from '@/foundation/api/wallet';
import { isNativeToken, type ChatPaymentToken } from '@/foundation/api/walletTokens';
import { queryClient } from '@/foundation/query/queryClient';
import { sessionStore } from '@/foundation/session/sessionStore';
import type { AuthData } from '@/foundation/session/session.types';
import { randomHex } from '@/platform/device/random';
import { getActiveEvmWallet, isSameAddress, type ActiveEvmWallet } from '../activeWallet';
import { prepareWallet } from '../handoff/walletApps';
import { signTransactionRaw } from '../signing/signTransaction';
import { WalletError } from '../walletError';
import { buildTransferTx, estimateTransferFee } from './buildTransfer';
import { resolveChainRpcUrls } from './chainNodes';
import { finishEarlierTransfer, sendSignedTransfer } from './lateTransfers';
import { finishOtherPayments } from './otherPayments';
import { reportTransfer } from './reportTransfer';

export interface TransferOrder {
  token: ChatPaymentToken;
  toAddress: string;
  /** Decimal text, as the user has entered it. */
  amount: string;
  /** Who is told in the chat; left out for a bare address. */
  peerUserId?: string;
}

async function requestFor({ token, toAddress }: Omit<TransferOrder, 'amount'>) {
  const chains = await queryClient.ensureQueryData(walletChainsQuery(true));
  const { chainId, fromAddress: from, tokenAddress, decimals } = token;
  const contract = isNativeToken(tokenAddress) ? undefined : tokenAddress;
  const rpcUrls = resolveChainRpcUrls(chainId, chains);
  return { chainId, from, to: toAddress, tokenAddress: contract, decimals, rpcUrls };
}

/** What the network takes for it, in wei. */
export const transferFeeQuery = (order: Omit<TransferOrder, 'amount'>) =>
  queryOptions({
    queryKey: ['wallet', 'fee', order],
    queryFn: async () => estimateTransferFee(await requestFor(order)),
    retry: false,
  });

/**
 * Pays: built for the chain, signed by the wallet that holds the tokens, sent, and told to those concerned.
 * "notSent" when `isWanted` has changed before anything left the phone. To be called at the tap.
 */
export async function sendTransfer(
  order: TransferOrder,
  isWanted: () => boolean,
): Promise<'sent' | 'notSent'> {
  const { auth } = sessionStore.get();
  const wallet = getActiveEvmWallet(auth?.user, order.token.fromAddress);
  if (!auth || !wallet || !isSameAddress(wallet.walletAddress, order.token.fromAddress)) {
    throw new WalletError('noPayableWallet');
  }
  const closeWallet = prepareWallet(wallet);
  try {
    return await payFrom(wallet, auth, order, isWanted);
  } finally {
    closeWallet();
  }
}

async function payFrom(
  { bindSource: walletBindSource }: ActiveEvmWallet,
  { loginMethod, im }: AuthData,
  order: TransferOrder,
  isWanted: () => boolean,
): Promise<'sent' | 'notSent'> {
  const { token, toAddress, amount, peerUserId } = order;
  const request = await requestFor(order);
  await finishEarlierTransfer(request.from);
  await finishOtherPayments(request.from);
  const { rawTx, usedRpcUrl: preferUrl } = await buildTransferTx({ ...request, amount });
  if (!isWanted()) return 'notSent';
  const { from, chainId, rpcUrls, tokenAddress } = request;
  const { symbol } = token;
  const place = { from, chainId, rpcUrls, preferUrl };
  const transfer = { ...place, toAddress, amount, symbol, tokenAddress, peerUserId };
  const signed = await signTransactionRaw(rawTx, {
    expectedFrom: from,
    walletBindSource,
    loginMethod,
    userId: im.userId,
    transferRecovery: transfer,
  });
  // What the wallet has sent itself is paid, whether or not somebody still waits for it.
  const { userId } = im;
  if ('txHash' in signed) {
    await reportTransfer({ ...transfer, txHash: signed.txHash, userId });
    return 'sent';
  }
  if (!isWanted()) return 'notSent';
  const note = { state: randomHex(16), userId, createdAt: Date.now() };
  await sendSignedTransfer({ ...transfer, ...note }, signed.signedTx);
  return 'sent';
}
