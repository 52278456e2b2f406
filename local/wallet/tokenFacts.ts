import { BaseError, decodeAbiParameters, toFunctionSelector, type Address, type Hex } from 'viem';
import { placeOf } from '@/local/chain/chainIndex';
import type { LocalChain } from '@/local/chain/localChain';
import { ChainError } from '@/local/chain/nodeProgram';
import type { Migration, Store } from '@/local/store/database';

export const factsMigrations: Migration[] = [
  {
    name: 'wallet token facts',
    sql: `CREATE TABLE wallet_tokens (
      chain INTEGER NOT NULL, address TEXT NOT NULL,
      name TEXT NOT NULL, symbol TEXT NOT NULL, decimals INTEGER NOT NULL,
      PRIMARY KEY (chain, address)
    ) WITHOUT ROWID`,
  },
];

export const NO_TOKEN = ['There is no token at this address', '该地址没有代币合约'] as const;

export interface TokenFacts {
  name: string;
  symbol: string;
  decimals: number;
}

/** Letters of a token's name: its issuer chooses it, and can send the token to anybody. */
const LONGEST_NAME = 60;

/** An address is asked again after this time: there may be a token later where there is none now. */
const LOOKS_AGAIN_MS = 3000;

/** Name, symbol and decimals of tokens, read once from their contracts, since they can't change. */
export function createTokenFacts(store: Store) {
  /** Answers under way or just come, shared by all who ask for the same address. */
  const asked = new Map<string, Promise<TokenFacts | undefined>>();

  async function callTokenContract(chain: LocalChain, to: Address): Promise<TokenFacts> {
    const read = async (call: Hex, type: 'string' | 'uint8') => {
      const data = await chain.request<Hex>('eth_call', [{ to, data: call }, 'latest']);
      const [value] = decodeAbiParameters([{ type }], data);
      return value;
    };
    return {
      name: String(await read(toFunctionSelector('name()'), 'string')).slice(0, LONGEST_NAME),
      symbol: String(await read(toFunctionSelector('symbol()'), 'string')).slice(0, LONGEST_NAME),
      decimals: Number(await read(toFunctionSelector('decimals()'), 'uint8')),
    };
  }

  async function fetchTokenFacts(
    chain: LocalChain,
    address: Address,
  ): Promise<TokenFacts | undefined> {
    try {
      const facts = await callTokenContract(chain, address);
      store.run(
        'INSERT OR REPLACE INTO wallet_tokens VALUES (?, ?, ?, ?, ?)',
        chain.id,
        address,
        facts.name,
        facts.symbol,
        facts.decimals,
      );
      return facts;
    } catch (error) {
      // A contract of another kind refuses, and where there is none the answer is empty.
      if (error instanceof ChainError || error instanceof BaseError) return undefined;
      throw error;
    }
  }

  /** Undefined where no token lives at this address. */
  return async (chain: LocalChain, token: string): Promise<TokenFacts | undefined> => {
    const address = token.toLowerCase() as Address;
    const known = store.get<TokenFacts>(
      'SELECT name, symbol, decimals FROM wallet_tokens WHERE chain = ? AND address = ?',
      chain.id,
      address,
    );
    if (known) return known;
    const place = placeOf(chain.id, address);
    const underWay = asked.get(place);
    if (underWay) return underWay;
    const answer = fetchTokenFacts(chain, address);
    asked.set(place, answer);
    const forget = () => void asked.delete(place);
    answer.then(() => setTimeout(forget, LOOKS_AGAIN_MS).unref(), forget);
    return answer;
  };
}
export type ReadTokenFacts = ReturnType<typeof createTokenFacts>;
