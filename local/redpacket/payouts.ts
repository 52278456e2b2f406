import { keccak256, concat, toHex, type Address, type Hex } from 'viem';
import { generatePrivateKey, privateKeyToAccount } from 'viem/accounts';
import { NATIVE } from '@/local/chain/chainIndex';
import { faucet, GAS_PRICE } from '@/local/chain/localChain';
import type { LocalChains } from '@/local/chain/localChains';
import { createPayer } from '@/local/chain/payer';
import type { Migration, Store } from '@/local/store/database';
import { loadOrCreateSecret } from '@/local/store/secretFile';

export const payoutMigrations: Migration[] = [
  {
    name: 'red packet payouts',
    sql: `
      CREATE TABLE redpacket_payouts (
        reference TEXT PRIMARY KEY, chain INTEGER NOT NULL, token TEXT NOT NULL,
        recipient TEXT NOT NULL, amount TEXT NOT NULL, hash TEXT, isPaid INTEGER NOT NULL DEFAULT 0
      );
      CREATE INDEX redpacket_payouts_open ON redpacket_payouts (isPaid) WHERE isPaid = 0;
    `,
  },
];

export interface Payout {
  /** Names the reason, such as a claim: the same reference is never paid twice. */
  reference: string;
  chain: number;
  /** A contract's address, or `NATIVE`. */
  token: string;
  recipient: string;
  /** In the smallest unit. */
  amount: string;
}

interface PayoutRow extends Payout {
  hash: Hex | null;
  isPaid: 0 | 1;
}

/**
 * Coins for the fees of token payouts: filled up when they sink below a thousand payouts. The faucet's key is no
 * secret, so nobody's share may depend on what is left there.
 */
const FUEL = { least: 1000n * 100_000n * GAS_PRICE, fill: 1_000_000n * 100_000n * GAS_PRICE };

/**
 * Holds what people have put into red packets, and pays it out. A payout is written down together with its
 * reason and stays until the chain has made it. Coins and tokens lie in two accounts: the fees of tokens
 * vary, and would eat into the coins.
 */
export function createPayouts(store: Store, chains: LocalChains, dataFolder: string) {
  const secret = loadOrCreateSecret(dataFolder, 'redpacket-key', generatePrivateKey) as Hex;
  const coinPot = privateKeyToAccount(secret);
  const tokenPot = privateKeyToAccount(keccak256(concat([secret, toHex('tokens')])));
  const potFor = (token: string) => (token === NATIVE ? coinPot : tokenPot);

  const payers = new Map<string, ReturnType<typeof createPayer>>();
  async function payerOf(chainId: number, account: typeof coinPot) {
    const chain = (await chains.open()).get(chainId);
    if (!chain) throw new Error(`There is no chain ${chainId}`);
    const place = `${chainId}:${account.address}`;
    const payer = payers.get(place) ?? createPayer(store, chain, account);
    if (!payers.has(place)) {
      payers.set(place, payer);
      await payer.resume();
    }
    return { payer, chain };
  }

  const findPayout = (reference: string) =>
    store.get<PayoutRow>('SELECT * FROM redpacket_payouts WHERE reference = ?', reference);

  async function payOut({ reference, chain: chainId, token, recipient, amount }: Payout) {
    const { payer, chain } = await payerOf(chainId, potFor(token));
    if (token !== NATIVE) {
      const place = [payer.address, 'latest'];
      if (BigInt(await chain.request<Hex>('eth_getBalance', place)) < FUEL.least) {
        const { payer: filler } = await payerOf(chainId, faucet);
        const amount = FUEL.fill;
        await filler.pay({ reference: `fuel ${reference}`, to: payer.address, amount });
        await chain.settled();
      }
    }
    const hash = await payer.pay({
      reference,
      to: recipient as Address,
      amount: BigInt(amount),
      ...(token !== NATIVE && { token: token as Address }),
    });
    store.run('UPDATE redpacket_payouts SET hash = ? WHERE reference = ?', hash, reference);
    await chain.settled();
  }

  /** Marks a payout as paid when the chain has it. */
  function confirmPayout(reference: string): boolean {
    const row = findPayout(reference);
    if (!row?.hash || row.isPaid) return row?.isPaid === 1;
    const isDone = chains.index.transfersIn(row.hash).some(({ status }) => status === 'success');
    if (isDone) store.run('UPDATE redpacket_payouts SET isPaid = 1 WHERE reference = ?', reference);
    return isDone;
  }

  return {
    addressFor: (token: string) => potFor(token).address.toLowerCase(),
    has: (reference: string) => findPayout(reference) !== undefined,
    stateOf(reference: string) {
      const row = findPayout(reference);
      return { isPaid: row?.isPaid === 1, hash: row?.hash ?? null };
    },
    /** Stores a payout; called in the store transaction of its reason, such as a claim. */
    add({ reference, chain, token, recipient, amount }: Payout) {
      store.run(
        `INSERT OR IGNORE INTO redpacket_payouts (reference, chain, token, recipient, amount)
         VALUES (?, ?, ?, ?, ?)`,
        reference,
        chain,
        token,
        recipient,
        amount,
      );
    },
    /** Pays out; true when the chain has the payment. A payout that fails is tried again later. */
    async settle(reference: string): Promise<boolean> {
      const row = findPayout(reference);
      if (!row || row.isPaid) return row?.isPaid === 1;
      try {
        if (!row.hash) await payOut(row);
      } catch (error) {
        console.error('[redpacket] payout', reference, error);
      }
      return confirmPayout(reference);
    },
    open: () =>
      store
        .all<{ reference: string }>('SELECT reference FROM redpacket_payouts WHERE isPaid = 0')
        .map(({ reference }) => reference),
  };
}

export type Payouts = ReturnType<typeof createPayouts>;
