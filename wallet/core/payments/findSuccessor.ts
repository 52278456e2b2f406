import { asRecord, asText } from '@/foundation/api/records';
import { walletChainsQuery } from '@/foundation/api/wallet/chains';
import { queryClient } from '@/foundation/query/queryClient';
import { isSameAddress } from '@/wallet/core/activeWallet';
import { resolveChainRpcUrls } from '@/wallet/core/chain/chainRpcUrls';
import { isCancellation } from '@/wallet/core/chain/cancelledPayments';
import { findAmongNodes, withRpcFailover, type RpcCall } from '@/wallet/core/chain/rpcFailover';
import { findByNonce } from '@/wallet/core/chain/findByNonce';
import { findSentTransaction, paysTheSame } from './findSentTransaction';
import { loadEvm } from '@/wallet/core/chain/loadEvm';

interface Sent {
  from: string;
  chainId: string;
  txHash: string;
  rawTx?: string;
  /** Null until a node has told it. */
  nonce: number | null;
}

const nodesOf = async (chainId: string) =>
  resolveChainRpcUrls(chainId, await queryClient.ensureQueryData(walletChainsQuery(true)));

/** The nonce that a wallet has given a payment; undefined where no node knows the payment. */
export async function readNonce({ from, chainId, txHash }: Sent): Promise<number | undefined> {
  const made = await findAmongNodes(await nodesOf(chainId), async (ask) => {
    const answer = asRecord(await ask('eth_getTransactionByHash', [txHash]));
    return answer.nonce ? answer : undefined;
  });
  // Some wallets have a service send their payments, which counts by itself.
  const isOwn = isSameAddress(asText(made?.from), from);
  return made && isOwn ? Number(made.nonce) : undefined;
}

/**
 * What a wallet has sent in place of a payment that no node knows: the hash of the same payment, as after "Speed up";
 * "nothing", as after "Cancel", or "other": then the payment can't be made any more. "unclear" where it may have been made
 * by another call. Undefined while it may still arrive.
 */
export async function findSuccessor(
  sent: Sent,
  others: readonly string[],
): Promise<{ txHash: string } | 'nothing' | 'other' | 'unclear' | undefined> {
  const { from, chainId, rawTx = '', nonce } = sent;
  const { isHex, readTransaction } = await loadEvm();
  if (!rawTx || !isHex(rawTx)) return undefined;
  if (nonce !== null) {
    const urls = await nodesOf(chainId);
    const ask: RpcCall = (method, params) =>
      withRpcFailover(urls, (askOne) => askOne(method, params));
    try {
      const found = await findByNonce(ask, from, nonce);
      const txHash = asText(found?.hash);
      // Nodes may have the block of a payment a moment before they find it by its hash.
      const isItself = txHash?.toLowerCase() === sent.txHash.toLowerCase();
      if (!found || !txHash || isItself) return undefined;
      const isAnew = paysTheSame(readTransaction(rawTx), found) && !others.includes(txHash);
      if (isAnew) return { txHash };
      if (isCancellation(found)) return 'nothing';
      // Smart accounts pay by calls to themselves: this may be the same payment.
      const isCall = (asText(found.input) ?? '0x') !== '0x';
      return isCall && isSameAddress(asText(found.to), from) ? 'unclear' : 'other';
    } catch (error) {
      // The wallet's history reaches further back.
      console.warn('[wallet] no look at the blocks:', String(error));
    }
  }
  const txHash = await findSentTransaction(sent, others);
  return txHash ? { txHash } : undefined;
}

/**
 * Whether the chain has another payment in place of one that its wallet has only signed. An equal one is another, too:
 * the wallet can't have sped up what it hasn't sent.
 */
export async function isVoid({
  from,
  chainId,
  signedTx,
}: Pick<Sent, 'from' | 'chainId'> & { signedTx: string }): Promise<boolean> {
  const { isHex, readTransaction, transactionHash } = await loadEvm();
  if (!isHex(signedTx)) return false;
  const txHash = transactionHash(signedTx);
  const nonce = Number(readTransaction(signedTx).nonce);
  const sent = { from, chainId, rawTx: signedTx, nonce, txHash };
  return (await findSuccessor(sent, [txHash])) !== undefined;
}
