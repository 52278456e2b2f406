import { asRecord, asText, recordsOf, type UnknownRecord } from '@/foundation/api/records';
import { isSameAddress } from '@/wallet/core/activeWallet';
import type { RpcCall } from './rpcFailover';

const toQuantity = (value: unknown) => BigInt(asText(value) || 0);
const hex = (block: bigint) => `0x${block.toString(16)}`;

/**
 * The transaction in which a wallet has used a nonce; undefined while the nonce is free. Fails when that was longer ago
 * than the nodes keep the state of the chain, which some do for minutes only.
 */
export async function findByNonce(
  ask: RpcCall,
  from: string,
  nonce: number,
): Promise<UnknownRecord | undefined> {
  const isUsedAt = async (block: string) =>
    toQuantity(await ask('eth_getTransactionCount', [from, block])) > BigInt(nonce);
  if (!(await isUsedAt('latest'))) return undefined;
  let used = toQuantity(await ask('eth_blockNumber'));
  let free = used;
  // Most wallets have used it just now: the steps back begin small.
  for (let step = 1n; free > 0n; step *= 2n) {
    free = free > step ? free - step : 0n;
    if (!(await isUsedAt(hex(free)))) break;
    used = free;
  }
  while (used - free > 1n) {
    const middle = (used + free) / 2n;
    if (await isUsedAt(hex(middle))) used = middle;
    else free = middle;
  }
  const { transactions } = asRecord(await ask('eth_getBlockByNumber', [hex(used), true]));
  return recordsOf(transactions).find(
    (one) => isSameAddress(asText(one.from), from) && toQuantity(one.nonce) === BigInt(nonce),
  );
}
