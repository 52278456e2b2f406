import { parseEther, parseUnits } from 'viem';
import { contracts } from '@/local/chain/contracts';
import { faucet } from '@/local/chain/localChain';
import { createPayer, type Payment } from '@/local/chain/payer';
import { seededPeople } from '@/local/seed/people';
import type { LocalContext } from '@/local/service';
import type { TestWallet } from './testWallet';

/** The accounts of the wallet apps have money from the first day; further people get new accounts. */
const APPS = ['okx', 'tp', 'binance'];
const FURTHER = /^wallet (\d{1,6})$/;
/** How long an offered account stays reserved until it is bound. */
const OFFER_MS = 10 * 60_000;
/** Unbound accounts on offer at most: anybody can ask for new ones all day, and each page lists all of them. */
const MOST_OFFERED = 50;

const HARBOR = 31337;
const gifts = (chainId: number): Omit<Payment, 'reference' | 'to'>[] => [
  { amount: parseEther(chainId === HARBOR ? '2.5' : '1500') },
  { amount: parseUnits('420.5', 6), token: contracts.dollar, isMinted: true },
];

/** The accounts of the test wallet: one for each person, and always one more for somebody new. */
export function createTestAccounts(
  { gate, store, chains }: Pick<LocalContext, 'gate' | 'store' | 'chains'>,
  wallet: TestWallet,
) {
  /** When each account was last offered, the earliest first. */
  const offeredAt = new Map<string, number>();
  let further = 0;

  const isBound = (name: string) =>
    gate.wallets.ownerOf(wallet.accountOf(name).address) !== undefined;
  const isFree = (name: string) =>
    !isBound(name) && Date.now() - (offeredAt.get(name) ?? 0) > OFFER_MS;
  /** Whether an account was really offered: a page can name any number, and the list has all accounts up to it. */
  const isOffered = (name: string) =>
    APPS.includes(name) || (FURTHER.test(name) && (offeredAt.has(name) || isBound(name)));

  /** The wished account if it is free, else another one. */
  function findFreeAccount(wish: string): string {
    const known = [wish, ...APPS].find((name) => APPS.includes(name) && isFree(name));
    if (known) return known;
    const waiting = [...offeredAt.keys()].filter((name) => FURTHER.test(name) && !isBound(name));
    const [eldest] = waiting.length >= MOST_OFFERED ? waiting : [];
    if (eldest) return eldest;
    let at = 1;
    while (!isFree(`wallet ${at}`)) at += 1;
    return `wallet ${at}`;
  }

  return {
    /**
     * The accounts that the test wallet shows in a browser, and which is the browser's own: the one that it has used
     * before, unless a new one is wanted and that one is bound to somebody.
     */
    offer({ before = '', wish = 'okx', isNew = false }) {
      const isKept = isOffered(before) && !(isNew && isBound(before));
      const own = isKept ? before : findFreeAccount(wish);
      offeredAt.delete(own);
      offeredAt.set(own, Date.now());
      further = Math.max(further, Number(FURTHER.exec(own)?.[1] ?? 0));
      return { own, accounts: this.list() };
    },
    list() {
      const others = Array.from({ length: further }, (_, at) => `wallet ${at + 1}`);
      const unnamed = [...APPS, ...others];
      return [...unnamed, ...seededPeople.map(({ key }) => key)].map((name, at) => ({
        name,
        /** Counts the accounts that have no person's name. */
        number: at < unnamed.length ? at + 1 : undefined,
        address: wallet.accountOf(name).address,
        solana: wallet.solanaAccountOf(name).address,
        isBound: isBound(name),
      }));
    },
    /** Pays a new account its first coins and tokens, once. */
    async endow(name: string): Promise<void> {
      if (!FURTHER.test(name)) return;
      const to = wallet.accountOf(name).address;
      for (const [chainId, chain] of await chains.open()) {
        const payer = createPayer(store, chain, faucet);
        for (const [at, gift] of gifts(chainId).entries()) {
          await payer.pay({ reference: `endowment ${chainId} ${at} ${to}`, to, ...gift });
        }
        await chain.settled();
      }
    },
  };
}
