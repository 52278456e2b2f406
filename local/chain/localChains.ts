import type { Hex } from 'viem';
import type { Store } from '@/local/store/database';
import { createChainIndex, type Block, type Receipt } from './chainIndex';
import { contracts, deployContracts } from './contracts';
import { openChain, type LocalChain } from './localChain';

/** Ids that the app has no public node for, so that nothing made here ever reaches one. */
export const CHAIN_IDS = [31337, 31338] as const;

const YEAR_S = 365 * 86_400;
const NEWS_S = 300;

export type Chains = ReadonlyMap<number, LocalChain>;
/** Writes the seeded past of the chains at their first start. May be called again after a crash. */
export type WritePast = (chains: Chains, since: number) => Promise<void>;

export type LocalChains = ReturnType<typeof createLocalChains>;

const own = new Set<string>(Object.values(contracts).map((address) => address.toLowerCase()));

/** Two small EVM networks. They start when somebody first needs them, so that nothing waits for them. */
export function createLocalChains(store: Store, folder: string) {
  const index = createChainIndex(store, (token) => own.has(token));
  let opened: Promise<Chains> | undefined;
  let writePast: WritePast | undefined;

  const listeners = new Set<(hashes: Hex[]) => void>();
  /** Tells listeners of new transactions once their block is stored; those of the past are left out. */
  const tellNews = (block: Block) => {
    if (Number(block.timestamp) < Date.now() / 1000 - NEWS_S) return;
    const hashes = block.transactions.map(({ hash }) => hash);
    for (const listener of listeners) setImmediate(listener, hashes);
  };

  const isWritten = () =>
    !!store.get("SELECT 1 AS found FROM chain_notes WHERE name = 'past written'");

  async function openAll(): Promise<Chains> {
    const chains = new Map<number, LocalChain>();
    const onBlock = (id: number, block: Block, receipts: Receipt[]) => {
      index.add(id, block, receipts);
      tellNews(block);
    };
    const options = { store, folder, onBlock };
    for (const chain of await Promise.all(CHAIN_IDS.map((id) => openChain({ id, ...options })))) {
      chains.set(chain.id, chain);
    }
    if (isWritten()) return chains;
    const since = Math.floor(Date.now() / 1000) - YEAR_S;
    for (const chain of chains.values()) await deployContracts(chain, since);
    await writePast?.(chains, since);
    store.run("INSERT INTO chain_notes VALUES ('past written')");
    return chains;
  }

  return {
    index,
    /** Fails where the node has no program for this machine. */
    open(): Promise<Chains> {
      opened ??= openAll();
      return opened;
    },
    /** Calls back with the hashes of new transactions. */
    onNews: (listener: (hashes: Hex[]) => void) => void listeners.add(listener),
    onFirstStart: (write: WritePast) => void (writePast = write),
    async close() {
      const chains = await opened?.catch(() => undefined);
      for (const chain of chains?.values() ?? []) await chain.close();
    },
  };
}
