import { asRecord, asText, type UnknownRecord } from '@/foundation/api/records';
import { isSameAddress } from '@/wallet/core/activeWallet';
import { findByNonce } from './findByNonce';
import { withRpcFailover, type RpcCall } from './rpcFailover';

/** Payments that a node has had on their way, by hash: once they are cancelled, no node knows them any more. */
const seen = new Map<string, { from: string; nonce: number; isCancelled: boolean }>();

/** `transaction` as a node describes it. */
export const notePaymentOnItsWay = (txHash: string, { from, nonce }: UnknownRecord) =>
  void seen.set(txHash.toLowerCase(), {
    from: asText(from) ?? '',
    nonce: Number(nonce),
    isCancelled: false,
  });

/** Wallets cancel a payment by one of nothing to themselves, with the same nonce. */
export const isCancellation = ({ from, to, value, input }: UnknownRecord): boolean =>
  isSameAddress(asText(to), asText(from)) &&
  BigInt(asText(value) || 0) === 0n &&
  (asText(input) ?? '0x') === '0x';

/** Whether its wallet has cancelled somebody's payment. False for one that wasn't seen on its way. */
export async function wasCancelled(urls: readonly string[], txHash: string): Promise<boolean> {
  const payment = seen.get(txHash.toLowerCase());
  if (!payment || payment.isCancelled) return !!payment;
  const ask: RpcCall = (method, params) =>
    withRpcFailover(urls, (askOne) => askOne(method, params));
  const made = asRecord(await findByNonce(ask, payment.from, payment.nonce));
  payment.isCancelled = !!made.hash && isCancellation(made);
  return payment.isCancelled;
}
