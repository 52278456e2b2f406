import { parseEther, parseUnits } from 'viem';
import { contracts } from '@/local/chain/contracts';
import { faucet } from '@/local/chain/localChain';
import { createPayer, type Payment } from '@/local/chain/payer';
import { seededPeople } from '@/local/seed/people';
import type { LocalContext } from '@/local/service';
import type { TestWallet } from './testWallet';

/** Those of the wallet apps have money from the first day; whoever comes after them gets a new one. */
const APPS = ['okx', 'tp', 'binance'];
const FURTHER = /^wallet (\d{1,6})$/;
/** Whom an account was offered to may take their time until it is bound. */
const OFFER_MS = 10 * 60_000;
/** Anybody can ask for offers all day, and each page lists all of them. */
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
  /** The one that was offered longest ago comes first. */
  const offeredAt = new Map<string, number>();
  let further = 0;

  const isBound = (name: string) =>
    gate.wallets.ownerOf(wallet.accountOf(name).address) !== undefined;
  const isFree = (name: string) =>
    !isBound(name) && Date.now() - (offeredAt.get(name) ?? 0) > OFFER_MS;
  /** Any page can name any number, and all accounts up to it are made for the list. */
  const isOffered = (name: string) =>
    APPS.includes(name) || (FURTHER.test(name) && (offeredAt.has(name) || isBound(name)));

  /** The wished one if it can be had. */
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
     * What a browser's wallet shows, with the account that it has by itself: the one that it has used before,
     * unless a new one is wanted and that one belongs to somebody already.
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
        /** Of those that belong to nobody by name. */
        number: at < unnamed.length ? at + 1 : undefined,
        address: wallet.accountOf(name).address,
        solana: wallet.solanaAccountOf(name).address,
        isBound: isBound(name),
      }));
    },
    /** A new account has something to begin with, once. */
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
