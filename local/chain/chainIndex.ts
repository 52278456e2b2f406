import { decodeFunctionData, erc20Abi, type Address, type Hex } from 'viem';
import { isDiskFull, type Migration, type Store } from '@/local/store/database';

export interface Block {
  number: Hex;
  hash: Hex;
  timestamp: Hex;
  transactions: {
    hash: Hex;
    from: Address;
    nonce: Hex;
    to: Address | null;
    value: Hex;
    input: Hex;
  }[];
}
export type ChainTransaction = Block['transactions'][number];
export interface Receipt {
  transactionHash: Hex;
  status: Hex;
  logs: { address: Address; topics: Hex[]; data: Hex }[];
}

export interface Transfer {
  /** Grows with the time at which the transfer became known here. */
  id: number;
  chain: number;
  hash: Hex;
  /** A contract's address, or `NATIVE`. */
  token: string;
  sender: string;
  recipient: string;
  /** In the smallest unit; the token id for an NFT. */
  amount: string;
  isNft: 0 | 1;
  status: 'success' | 'failed';
  /** In seconds. */
  time: number;
  /** Of the transaction; null where an earlier version has not stored it. */
  nonce: number | null;
}

export const NATIVE = 'native';
export const TRANSFER_EVENT = '0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef';
const NOBODY = /^0x0{40}$/;

export const indexMigrations: Migration[] = [
  {
    name: 'chain index',
    sql: `
      CREATE TABLE chain_transfers (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        chain INTEGER NOT NULL,
        hash TEXT NOT NULL,
        position INTEGER NOT NULL,
        token TEXT NOT NULL,
        sender TEXT NOT NULL,
        recipient TEXT NOT NULL,
        amount TEXT NOT NULL,
        isNft INTEGER NOT NULL,
        status TEXT NOT NULL,
        time INTEGER NOT NULL,
        UNIQUE (chain, hash, position)
      );
      CREATE INDEX chain_transfers_out ON chain_transfers (sender, time, id);
      CREATE INDEX chain_transfers_in ON chain_transfers (recipient, time, id);
      CREATE TABLE chain_balances (
        owner TEXT NOT NULL,
        chain INTEGER NOT NULL,
        token TEXT NOT NULL,
        amount TEXT NOT NULL,
        PRIMARY KEY (owner, chain, token)
      ) WITHOUT ROWID;
      CREATE TABLE chain_nfts (
        chain INTEGER NOT NULL,
        token TEXT NOT NULL,
        tokenId TEXT NOT NULL,
        owner TEXT NOT NULL,
        PRIMARY KEY (chain, token, tokenId)
      ) WITHOUT ROWID;
      CREATE INDEX chain_nfts_by_owner ON chain_nfts (owner, chain);
    `,
  },
  {
    // A token's contract can name anybody as the payer; only the signer has surely wanted the payment.
    name: 'chain index: whose transaction it was',
    sql: 'ALTER TABLE chain_transfers ADD COLUMN signer TEXT',
  },
  {
    // Any contract can write a million payments into somebody's history: with these indexes, nobody reads past them.
    name: 'chain index: each token by itself',
    sql: `
      CREATE INDEX chain_transfers_by_hash ON chain_transfers (hash, position);
      CREATE INDEX chain_transfers_by_token ON chain_transfers (token, time, id);
      CREATE INDEX chain_transfers_by_signer ON chain_transfers (signer, time, id);
      CREATE INDEX chain_transfers_out_by_token ON chain_transfers (sender, chain, token, time, id);
      -- What has failed has reached nobody.
      CREATE INDEX chain_transfers_in_by_token ON chain_transfers (recipient, chain, token, time, id)
        WHERE status = 'success';
      DROP INDEX chain_transfers_in;
      CREATE INDEX chain_transfers_received ON chain_transfers (recipient, time, id)
        WHERE status = 'success';
      CREATE INDEX chain_balances_held ON chain_balances (owner, chain, token) WHERE amount > '0';
      DROP INDEX chain_nfts_by_owner;
      CREATE INDEX chain_nfts_of_owner ON chain_nfts (owner, chain, token);
    `,
  },
  {
    // A wallet that speeds up a payment sends it under another hash with the same nonce.
    name: 'chain index: nonces',
    sql: 'ALTER TABLE chain_transfers ADD COLUMN nonce INTEGER',
  },
];

const addressIn = (topic: Hex = '0x') => `0x${topic.slice(-40)}`;

/** The recipient and amount of a failed token transfer, from its call, since it has no logs. */
function wantedTransfer(data: Hex) {
  try {
    const { functionName, args } = decodeFunctionData({ abi: erc20Abi, data });
    return functionName === 'transfer' ? { recipient: args[0], amount: args[1] } : undefined;
  } catch {
    return undefined;
  }
}

interface Movement {
  token: string;
  sender: string;
  recipient: string;
  amount: bigint;
  isNft?: boolean;
}

/**
 * Whether a log is a transfer that counts. Contracts can log anything, and anybody can transfer 0 tokens out of a
 * stranger's wallet, just to show up in its history.
 */
function isTransfer({ topics, data }: Receipt['logs'][number]): boolean {
  if (topics[0] !== TRANSFER_EVENT) return false;
  return topics.length === 4 || (topics.length === 3 && data.length === 66 && BigInt(data) > 0n);
}

/** Movements of unknown tokens that one transaction can add: it could write thousands into somebody's history. */
const MOST_UNKNOWN = 20;
/** Bytes of a stored transfer with its index entries. */
const ROW_SIZE = 1000;

/** Token movements in the logs. Several of one token between the same two wallets are added up. */
function movementsIn(logs: Receipt['logs'], isKept: (token: string) => boolean): Movement[] {
  const found = new Map<string, Movement>();
  for (const { address: token, topics, data } of logs.filter(isTransfer)) {
    // An NFT's id is the fourth topic; an amount stands in the data.
    const [, from, to, tokenId] = topics;
    const isNft = tokenId !== undefined;
    const key = [token, from, to, tokenId].join();
    const amount = BigInt(tokenId ?? data) + (isNft ? 0n : (found.get(key)?.amount ?? 0n));
    found.set(key, { token, sender: addressIn(from), recipient: addressIn(to), amount, isNft });
  }
  return [...found.values()].filter(({ token }) => isKept(token));
}

/** All movements of a transaction; of a failed one, those that it would have made. */
function movementsOf(
  { from, to, value, input }: ChainTransaction,
  { status, logs }: Receipt,
  isKept: (token: string) => boolean,
): Movement[] {
  const isDone = status === '0x1';
  const coin = BigInt(value);
  const wanted = to && !isDone ? wantedTransfer(input) : undefined;
  return [
    ...(to && coin > 0n ? [{ token: NATIVE, sender: from, recipient: to, amount: coin }] : []),
    ...(to && wanted
      ? [
          {
            token: to,
            sender: from,
            recipient: wanted.recipient.toLowerCase(),
            amount: wanted.amount,
          },
        ]
      : []),
    ...movementsIn(logs, isKept),
  ];
}

/** A token on one of the chains. */
export interface Place {
  chain: number;
  /** A contract's address, or `NATIVE`. */
  token: string;
}

export interface TransferFilter {
  owner: string;
  limit: number;
  /** Only transfers of these tokens; without it, of all. */
  among?: readonly Place[];
  /** Also transfers in transactions that the owner has signed on these chains, whatever the token. */
  signedOn?: readonly number[];
  /** The last transfer of the page before. */
  after?: Pick<Transfer, 'time' | 'id'>;
}

/** The key of a token: other chains can have another one at the same address. */
export const placeOf = (chain: number, token: string): string => `${chain} ${token}`;

const PAGE = 100;
const NEWEST = 'AND (time, id) < (?, ?) ORDER BY time DESC, id DESC LIMIT ?';
const SENT = 'SELECT * FROM chain_transfers WHERE sender = ?';
const RECEIVED = "SELECT * FROM chain_transfers WHERE status = 'success' AND recipient = ?";
const SIGNED = `SELECT * FROM chain_transfers WHERE signer = ?1 AND chain IN (SELECT value FROM json_each(?2))
  AND (sender = ?1 OR (recipient = ?1 AND status = 'success'))
  AND (time, id) < (?3, ?4) ORDER BY time DESC, id DESC LIMIT ?5`;

/** Balances, owners of NFTs and transfers, read from blocks and logs. Addresses are in lower case. */
export function createChainIndex(store: Store, isOwn: (token: string) => boolean) {
  const change = (chain: number, token: string, owner: string, amount: bigint) => {
    if (NOBODY.test(owner)) return;
    const row = store.get<{ amount: string }>(
      'SELECT amount FROM chain_balances WHERE owner = ? AND chain = ? AND token = ?',
      owner,
      chain,
      token,
    );
    store.run(
      'INSERT OR REPLACE INTO chain_balances VALUES (?, ?, ?, ?)',
      owner,
      chain,
      token,
      String(BigInt(row?.amount ?? 0) + amount),
    );
  };

  /**
   * Whether to store a token's movement: unknown ones take from the signer's disk quota, as one call can cause many.
   */
  const keptOf = (signer: string) => {
    let unknown = 0;
    return (token: string) => {
      if (isOwn(token)) return true;
      if ((unknown += 1) > MOST_UNKNOWN) return false;
      try {
        store.diskQuota.take(`chain ${signer}`, ROW_SIZE);
        return true;
      } catch (error) {
        if (!isDiskFull(error)) throw error;
        return false;
      }
    };
  };

  return {
    add(chain: number, block: Block, receipts: Receipt[]) {
      for (const [at, transaction] of block.transactions.entries()) {
        const receipt = receipts[at];
        if (!receipt) continue;
        const isDone = receipt.status === '0x1';
        const isKept = keptOf(transaction.from);
        for (const [position, movement] of movementsOf(transaction, receipt, isKept).entries()) {
          const { token, sender, recipient, amount, isNft = false } = movement;
          store.run(
            `INSERT OR REPLACE INTO chain_transfers
             (chain, hash, position, token, sender, recipient, amount, isNft, status, time, signer,
              nonce)
             VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
            chain,
            transaction.hash,
            position,
            token,
            sender,
            recipient,
            String(amount),
            isNft ? 1 : 0,
            isDone ? 'success' : 'failed',
            Number(block.timestamp),
            transaction.from,
            Number(transaction.nonce),
          );
          if (!isDone || token === NATIVE) continue;
          if (isNft) {
            store.run(
              'INSERT OR REPLACE INTO chain_nfts VALUES (?, ?, ?, ?)',
              chain,
              token,
              String(amount),
              recipient,
            );
          } else {
            change(chain, token, sender, -amount);
            change(chain, token, recipient, amount);
          }
        }
      }
    },

    has: (chain: number, hash: string) =>
      !!store.get(
        'SELECT 1 AS found FROM chain_transfers WHERE chain = ? AND hash = ?',
        chain,
        hash,
      ),

    /** Whether a wallet has paid somebody with this nonce since a time, in seconds. */
    hasPaid: (
      { chain, token }: Place,
      { sender, recipient, nonce }: Pick<Transfer, 'sender' | 'recipient' | 'nonce'>,
      since: number,
    ) =>
      !!store.get(
        `SELECT 1 AS found FROM chain_transfers WHERE sender = ?1 AND signer = ?1 AND chain = ? AND token = ?
           AND time >= ? AND recipient = ? AND nonce = ?`,
        ...[sender, chain, token, since, recipient, nonce],
      ),

    /** Newest first. */
    transfersOf({ owner: given, limit, among, signedOn = [], after }: TransferFilter): Transfer[] {
      const owner = given.toLowerCase();
      const page = [after?.time ?? Number.MAX_SAFE_INTEGER, after?.id ?? 0, limit];
      const both = (rest: string, ...params: (string | number)[]) =>
        [SENT, RECEIVED].flatMap((side) =>
          store.all<Transfer>(`${side} ${rest} ${NEWEST}`, owner, ...params, ...page),
        );
      const found = among
        ? among.flatMap(({ chain, token }) => both('AND chain = ? AND token = ?', chain, token))
        : both('');
      if (signedOn.length > 0) {
        found.push(...store.all<Transfer>(SIGNED, owner, JSON.stringify(signedOn), ...page));
      }
      // A payment to the same wallet is found on both sides.
      return [...new Map(found.map((one) => [one.id, one])).values()]
        .sort((one, other) => other.time - one.time || other.id - one.id)
        .slice(0, limit);
    },

    transfersIn: (hash: string) =>
      store.all<Transfer>('SELECT * FROM chain_transfers WHERE hash = ? ORDER BY position', hash),
    /** Payments of a token to this wallet from a time on (in seconds), the eldest first. */
    *paymentsTo(recipient: string, { chain, token }: Place, since: number): Generator<Transfer> {
      let last = { time: since, id: 0 };
      for (;;) {
        const page = store.all<Transfer>(
          `SELECT * FROM chain_transfers WHERE recipient = ? AND chain = ? AND token = ? AND status = 'success'
             AND (time, id) > (?, ?) ORDER BY time, id LIMIT ${PAGE}`,
          ...[recipient.toLowerCase(), chain, token, last.time, last.id],
        );
        yield* page;
        const next = page.at(-1);
        if (!next || page.length < PAGE) return;
        last = next;
      }
    },
    transfersOfToken: (token: string, limit: number) =>
      store.all<Transfer>(
        'SELECT * FROM chain_transfers WHERE token = ? ORDER BY time DESC, id DESC LIMIT ?',
        token,
        limit,
      ),

    /** Token balances, `most` of them. That of the chain's coin comes from the node, since fees leave no trace here. */
    tokensOf: (owner: string, most = Number.MAX_SAFE_INTEGER) =>
      store.all<Place & { amount: string }>(
        "SELECT chain, token, amount FROM chain_balances WHERE owner = ? AND amount > '0' LIMIT ?",
        owner.toLowerCase(),
        most,
      ),
    balanceOf: (owner: string, { chain, token }: Place) =>
      store.get<{ amount: string }>(
        "SELECT amount FROM chain_balances WHERE owner = ? AND chain = ? AND token = ? AND amount > '0'",
        owner.toLowerCase(),
        chain,
        token,
      )?.amount,

    nftsOf: (owner: string, chain: number, token: string, limit: number, skip: number) =>
      store.all<{ chain: number; token: Address; tokenId: string }>(
        `SELECT chain, token, tokenId FROM chain_nfts WHERE owner = ? AND chain = ? AND token = ?
         ORDER BY CAST(tokenId AS INTEGER) LIMIT ? OFFSET ?`,
        owner.toLowerCase(),
        chain,
        token.toLowerCase(),
        limit,
        skip,
      ),
    ownerOfNft: (chain: number, token: string, tokenId: string) =>
      store.get<{ owner: string }>(
        'SELECT owner FROM chain_nfts WHERE chain = ? AND token = ? AND tokenId = ?',
        chain,
        token.toLowerCase(),
        tokenId,
      )?.owner,
  };
}
export type ChainIndex = ReturnType<typeof createChainIndex>;
