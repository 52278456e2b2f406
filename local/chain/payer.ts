import { encodeFunctionData, keccak256, toHex, type Address, type Hex } from 'viem';
import type { PrivateKeyAccount } from 'viem/accounts';
import type { Migration, Store } from '@/local/store/database';
import { contractAbi } from './contracts';
import { GAS_PRICE, type LocalChain } from './localChain';
import { ChainError } from './nodeProgram';

export const payerMigrations: Migration[] = [
  {
    name: 'payments',
    sql: `CREATE TABLE payments (
      reference TEXT PRIMARY KEY, chain INTEGER NOT NULL, payer TEXT NOT NULL,
      nonce INTEGER NOT NULL, hash TEXT NOT NULL, raw TEXT NOT NULL,
      UNIQUE (chain, payer, nonce)
    )`,
  },
];

/** The fee for a payment of the chain's coin to a person, in wei. */
export const COIN_PAYMENT_FEE = 21_000n * GAS_PRICE;
/** Gas for a payment at most: the receiving wallet may run a program of its own, which its owner has chosen. */
const MOST_GAS = toHex(200_000);

export interface Payment {
  /** Names what is paid for, such as a claim: the same reference is never paid twice. */
  reference: string;
  to: Address;
  amount: bigint;
  /** The chain's own coin without one. */
  token?: Address;
  /** Mints the tokens instead of transferring them, where the payer may do that. */
  isMinted?: boolean;
}

/** The last payment from each account on each chain, which the next one waits for. */
const payerQueues = new WeakMap<LocalChain, Map<string, Promise<unknown>>>();

/** Pays from one account, one after another, so that no two payments share a nonce. */
export function createPayer(store: Store, chain: LocalChain, account: PrivateKeyAccount) {
  const owner = account.address.toLowerCase();
  const chainQueues = payerQueues.get(chain) ?? new Map<string, Promise<unknown>>();
  payerQueues.set(chain, chainQueues);

  async function payNow({ reference, to, amount, token, isMinted }: Payment): Promise<Hex> {
    const known = store.get<{ hash: Hex }>(
      'SELECT hash FROM payments WHERE reference = ?',
      reference,
    );
    if (known) return known.hash;
    const functionName = isMinted ? 'mint' : 'transfer';
    const transfer = { abi: contractAbi, functionName, args: [to, amount] } as const;
    const call = token
      ? { to: token, value: 0n, data: encodeFunctionData(transfer) }
      : { to, value: amount, data: undefined };
    // Also finds out what the chain would refuse, before anything is signed.
    const estimate = await chain.request<Hex>('eth_estimateGas', [
      { from: account.address, ...call, value: toHex(call.value), gas: MOST_GAS },
    ]);
    // A token's fee may grow until its turn comes; what is not used stays in the account.
    const gas = token ? (BigInt(estimate) * 3n) / 2n : BigInt(estimate);
    // A wallet with a program of its own costs more. That comes off its own money, not off that of others.
    const value = token ? 0n : amount + COIN_PAYMENT_FEE - gas * GAS_PRICE;
    if (value < 0n) throw new Error(`${to} costs more than it gets`);
    const place = [account.address, 'pending'];
    const nonce = Number(await chain.request<Hex>('eth_getTransactionCount', place));
    const raw = await account.signTransaction({
      type: 'legacy',
      chainId: chain.id,
      nonce,
      gas,
      gasPrice: GAS_PRICE,
      ...call,
      value,
    });
    const hash = keccak256(raw);
    store.run(
      'INSERT INTO payments VALUES (?, ?, ?, ?, ?, ?)',
      reference,
      chain.id,
      owner,
      nonce,
      hash,
      raw,
    );
    return chain.send(raw).catch((error: unknown) => {
      // Only what the chain refused was surely not paid.
      if (error instanceof ChainError) {
        store.run('DELETE FROM payments WHERE reference = ?', reference);
      }
      throw error;
    });
  }

  return {
    address: account.address,
    pay(payment: Payment): Promise<Hex> {
      const paid = (chainQueues.get(owner) ?? Promise.resolve()).then(() => payNow(payment));
      chainQueues.set(
        owner,
        paid.catch(() => undefined),
      );
      return paid;
    },
    /** After a crash: what was signed but may never have reached the chain goes out again. */
    async resume() {
      const signed = store.all<{ raw: Hex }>(
        `SELECT raw FROM payments WHERE chain = ? AND payer = ?
         AND hash NOT IN (SELECT hash FROM chain_transactions) ORDER BY nonce`,
        chain.id,
        owner,
      );
      for (const { raw } of signed) await chain.send(raw);
    },
  };
}
