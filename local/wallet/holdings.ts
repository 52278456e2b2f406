import { getAddress, isAddress, type Hex } from 'viem';
import type { Account } from '@/local/accounts/accounts';
import { Refusal } from '@/local/api/answers';
import { NATIVE, placeOf, type ChainIndex, type Place } from '@/local/chain/chainIndex';
import { contracts } from '@/local/chain/contracts';
import type { LocalChain } from '@/local/chain/localChain';
import type { Migration, Store } from '@/local/store/database';
import { LOGOS, NETWORKS, PRICES } from './networks';
import { NO_TOKEN, type ReadTokenFacts } from './tokenFacts';
import { COIN_DECIMALS, inUnits, worth } from './units';

export const holdingsMigrations: Migration[] = [
  {
    name: 'wallet token choices',
    sql: `CREATE TABLE wallet_token_choices (
      account TEXT NOT NULL, chain INTEGER NOT NULL, token TEXT NOT NULL,
      isVisible INTEGER NOT NULL, isImported INTEGER NOT NULL, updatedAt TEXT NOT NULL,
      PRIMARY KEY (account, chain, token)
    ) WITHOUT ROWID`,
  },
];

interface Choice {
  chain: number;
  token: string;
  isVisible: 0 | 1;
  isImported: 0 | 1;
  updatedAt: string;
}

export const networkOf = (chainId: number) => NETWORKS[chainId as keyof typeof NETWORKS];

/** Unknown tokens in a list at most: anybody can send thousands, and each contract has to be asked for its name. */
const MOST_UNKNOWN = 50;
const MOST_CHOICES = 300;

/** The tokens of a wallet, and which of them its owner has shown, hidden or added. */
export function createHoldings(
  store: Store,
  index: ChainIndex,
  readFacts: ReadTokenFacts,
  artUrl: (name: string) => string,
) {
  const choicesOf = (account: Account) =>
    store.all<Choice>(
      'SELECT chain, token, isVisible, isImported, updatedAt FROM wallet_token_choices WHERE account = ?',
      String(account.id),
    );

  async function describe(chain: LocalChain, token: string) {
    const { nativeSymbol, logo } = networkOf(chain.id);
    if (token === NATIVE) {
      const facts = { name: nativeSymbol, symbol: nativeSymbol, decimals: COIN_DECIMALS };
      return { ...facts, logoUrl: artUrl(`${logo}.svg`), price: PRICES[nativeSymbol] };
    }
    const facts = await readFacts(chain, token);
    if (!facts) return undefined;
    const known = LOGOS[token];
    // Anybody can issue a "TUSD": it must not pass for the one that people know.
    const isCopy = !known && Object.hasOwn(PRICES, facts.symbol.trim().toUpperCase());
    return {
      ...facts,
      symbol: isCopy ? `${facts.symbol.trim()}?` : facts.symbol,
      logoUrl: known ? artUrl(`${known}.svg`) : null,
      price: known ? PRICES[facts.symbol] : undefined,
    };
  }

  async function tokenOf(chain: LocalChain, token: string, amount: string, choice?: Choice) {
    const facts = await describe(chain, token);
    if (!facts) return undefined;
    const balance = inUnits(amount, facts.decimals);
    return {
      chainId: String(chain.id),
      chainIndex: String(chain.id),
      tokenAddress: token === NATIVE ? NATIVE : getAddress(token),
      symbol: facts.symbol,
      name: facts.name,
      decimals: facts.decimals,
      balance,
      valueUsd: worth(balance, facts.price),
      logoUrl: facts.logoUrl,
      isVisible: choice?.isVisible !== 0,
      isImported: choice?.isImported === 1,
      updatedAt: choice?.updatedAt ?? null,
    };
  }

  /** Tokens whose payments show in a person's history: those known here, and those that they have added. */
  function knownTo(account: Account, chains: readonly number[]): Place[] {
    const everywhere = [NATIVE, ...Object.values(contracts).map((one) => one.toLowerCase())];
    const places = [
      ...chains.flatMap((chain) => everywhere.map((token) => ({ chain, token }))),
      ...choicesOf(account).filter(
        ({ chain, isImported }) => isImported === 1 && chains.includes(chain),
      ),
    ];
    return [...new Map(places.map((one) => [placeOf(one.chain, one.token), one])).values()];
  }

  /** Limits the tokens that a person has shown, hidden or added: every request reads all of them. */
  function requireFewChoices(account: Account, chain: LocalChain, token: string) {
    const choices = choicesOf(account);
    const isKnown = choices.some((one) => one.chain === chain.id && one.token === token);
    if (isKnown || choices.length < MOST_CHOICES) return;
    throw new Refusal(400, ['You have added too many tokens', '你添加的代币过多']);
  }

  return {
    describe,

    /** Whether to tell of received tokens: only known or added ones, since anybody can issue a "Test Dollar". */
    isTrusted: (account: Account, chainId: number, token: string) =>
      token === NATIVE ||
      Object.hasOwn(LOGOS, token) ||
      choicesOf(account).some(
        (one) => one.chain === chainId && one.token === token && one.isImported === 1,
      ),

    knownTo,

    /** A wallet's tokens, the most valuable first; the coins of the chains are there even with a balance of 0. */
    async tokensOf(account: Account, owner: string, chains: readonly LocalChain[]) {
      const ids = chains.map(({ id }) => id);
      const known = knownTo(account, ids).flatMap((place) => {
        const amount = index.balanceOf(owner, place);
        return amount ? [{ ...place, amount }] : [];
      });
      const isKnown = new Set(known.map(({ chain, token }) => placeOf(chain, token)));
      const others = index
        .tokensOf(owner, MOST_UNKNOWN + known.length)
        .filter(({ chain, token }) => !isKnown.has(placeOf(chain, token)));
      const held = [...known, ...others.slice(0, MOST_UNKNOWN)];
      const choices = choicesOf(account);
      const found = await Promise.all(
        chains.flatMap(async (chain) => {
          const place = [owner, 'latest'];
          const coins = String(BigInt(await chain.request<Hex>('eth_getBalance', place)));
          const amounts = new Map([[NATIVE, coins]]);
          for (const choice of choices) {
            if (choice.chain === chain.id && choice.isImported && choice.token !== NATIVE) {
              amounts.set(choice.token, '0');
            }
          }
          for (const one of held) if (one.chain === chain.id) amounts.set(one.token, one.amount);
          const choiceOf = (token: string) =>
            choices.find((one) => one.chain === chain.id && one.token === token);
          return Promise.all(
            [...amounts].map(([token, amount]) => tokenOf(chain, token, amount, choiceOf(token))),
          );
        }),
      );
      return found
        .flat()
        .filter((token) => token !== undefined)
        .sort((one, other) => Number(other.valueUsd ?? -1) - Number(one.valueUsd ?? -1));
    },

    choose(account: Account, chain: LocalChain, token: string, isVisible: boolean) {
      requireFewChoices(account, chain, token);
      store.run(
        `INSERT INTO wallet_token_choices VALUES (?, ?, ?, ?, 0, ?)
         ON CONFLICT DO UPDATE SET isVisible = excluded.isVisible, updatedAt = excluded.updatedAt`,
        String(account.id),
        chain.id,
        token,
        isVisible ? 1 : 0,
        new Date().toISOString(),
      );
    },

    /** Adds a token by its address; its name and symbol come from the contract, whatever the user has typed. */
    async addToken(account: Account, chain: LocalChain, token: string) {
      const isThere = token === NATIVE || (isAddress(token) && (await readFacts(chain, token)));
      if (!isThere) throw new Refusal(400, NO_TOKEN);
      requireFewChoices(account, chain, token);
      store.run(
        `INSERT INTO wallet_token_choices VALUES (?, ?, ?, 1, 1, ?)
         ON CONFLICT DO UPDATE SET isVisible = 1, isImported = 1, updatedAt = excluded.updatedAt`,
        String(account.id),
        chain.id,
        token,
        new Date().toISOString(),
      );
    },
  };
}
export type Holdings = ReturnType<typeof createHoldings>;
