import { queryOptions } from '@tanstack/react-query';
import { walletChainsQuery } from '@/foundation/api/wallet/chains';
import { isNativeToken, type ChatPaymentToken } from '@/foundation/api/wallet/tokens';
import { queryClient } from '@/foundation/query/queryClient';
import { finishEarlierPayments } from '@/wallet/core/payments/earlierPayments';
import { newPaymentNote, payWithWallet } from '@/wallet/core/payments/payWithWallet';
import { withPayer } from '@/wallet/core/payments/payer';
import { buildTransferTx, estimateTransferFee } from './buildTransferTx';
import { resolveChainRpcUrls } from '@/wallet/core/chain/chainRpcUrls';
import { loadBroadcast, pendingTransfers } from './pendingTransfers';
import { walletKey } from '@/foundation/api/wallet/walletCalls';

export interface TransferOrder {
  token: ChatPaymentToken;
  toAddress: string;
  /** Decimal text, as the user has entered it. */
  amount: string;
  /** The chat partner who gets a card about it; left out for a bare address. */
  peerUserId?: string;
  /** The receiver's name, as the payer knows it. */
  payee?: string;
}

async function requestFor({ token, toAddress }: Omit<TransferOrder, 'amount'>) {
  const chains = await queryClient.ensureQueryData(walletChainsQuery(true));
  const { chainId, fromAddress: from, tokenAddress, decimals } = token;
  const contract = isNativeToken(tokenAddress) ? undefined : tokenAddress;
  const rpcUrls = resolveChainRpcUrls(chainId, chains);
  return { chainId, from, to: toAddress, tokenAddress: contract, decimals, rpcUrls };
}

/** The network fee of a transfer, in wei. */
export const transferFeeQuery = (order: Omit<TransferOrder, 'amount'>) =>
  queryOptions({
    // The balance changes while a form is open, and the fee stays.
    queryKey: [...walletKey, 'fee', { ...order, token: { ...order.token, balance: null } }],
    queryFn: async () => estimateTransferFee(await requestFor(order)),
    retry: false,
  });

/**
 * Builds a transfer, has the wallet that holds the tokens sign it, sends it and reports it. Fails with "cancelled" when
 * `isWanted` has changed before anything left the phone. To be called at the tap.
 */
export const sendTransfer = (order: TransferOrder, isWanted: () => boolean): Promise<void> =>
  withPayer(order.token.fromAddress, async (payer) => {
    const { token, toAddress, amount, peerUserId, payee } = order;
    // Loaded before the wallet signs: a signed transfer must not wait for code that can't be fetched any more.
    const [request] = await Promise.all([requestFor(order), loadBroadcast()]);
    const { from, chainId, rpcUrls, tokenAddress } = request;
    const purpose = [chainId, tokenAddress, toAddress, Number(amount)].join(' ').toLowerCase();
    await finishEarlierPayments({ from, chainId, purpose });
    const { rawTx, usedRpcUrl: preferUrl } = await buildTransferTx({ ...request, amount });
    const place = { from, chainId, rpcUrls: [...rpcUrls], preferUrl };
    const what = { toAddress, amount, symbol: token.symbol, tokenAddress, peerUserId, payee };
    const { userId } = payer;
    await payWithWallet(
      pendingTransfers,
      { userId, ...newPaymentNote(), ...place, ...what, purpose },
      { ...payer, rawTx, isWanted },
    );
  });
