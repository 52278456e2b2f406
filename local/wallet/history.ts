import { parseUnits, type Hex } from 'viem';
import { z } from 'zod';
import type { Account } from '@/local/accounts/accounts';
import { NATIVE, type ChainIndex, type Transfer } from '@/local/chain/chainIndex';
import type { Chains } from '@/local/chain/localChains';
import type { Migration, Store } from '@/local/store/database';
import type { Holdings } from './holdings';
import { inUnits } from './units';

export const historyMigrations: Migration[] = [
  {
    name: 'wallet reports',
    sql: `CREATE TABLE wallet_reports (
      chain INTEGER NOT NULL, hash TEXT NOT NULL,
      sender TEXT NOT NULL, recipient TEXT NOT NULL, token TEXT NOT NULL,
      amount TEXT NOT NULL, symbol TEXT NOT NULL, time INTEGER NOT NULL,
      PRIMARY KEY (chain, hash)
    ) WITHOUT ROWID`,
  },
  {
    name: 'wallet reports: by sender',
    sql: 'CREATE INDEX wallet_reports_by_sender ON wallet_reports (sender)',
  },
  {
    // The recipient knows the payment's hash, too: a report of theirs must not hide it from its payer.
    name: 'wallet reports: each sender their own',
    sql: `
      ALTER TABLE wallet_reports RENAME TO former_wallet_reports;
      CREATE TABLE wallet_reports (
        chain INTEGER NOT NULL, hash TEXT NOT NULL,
        sender TEXT NOT NULL, recipient TEXT NOT NULL, token TEXT NOT NULL,
        amount TEXT NOT NULL, symbol TEXT NOT NULL, time INTEGER NOT NULL,
        PRIMARY KEY (sender, chain, hash)
      ) WITHOUT ROWID;
      INSERT INTO wallet_reports SELECT * FROM former_wallet_reports;
      DROP TABLE former_wallet_reports;
    `,
  },
  {
    name: 'wallet reports: their transactions are their senders’ own',
    sql: `UPDATE chain_transfers SET signer = sender
          WHERE (sender, chain, hash) IN (SELECT sender, chain, hash FROM wallet_reports)`,
  },
  {
    name: 'wallet reports: nonces',
    sql: 'ALTER TABLE wallet_reports ADD COLUMN nonce INTEGER',
  },
];

interface Report {
  chain: number;
  hash: string;
  sender: string;
  recipient: string;
  token: string;
  /** Decimal text, as the app has sent it. */
  amount: string;
  symbol: string;
  time: number;
  /** Null where the chain didn't know the payment when it was reported. */
  nonce: number | null;
}

/** Of a report and the block of its payment, in seconds. */
const TIMES_DIFFER_S = 60;

const cursorForm = z.tuple([z.coerce.number(), z.coerce.number()]);
const writeCursor = ({ time, id }: Transfer) => `${time}.${id}`;
function readCursor(text: string) {
  const { data } = cursorForm.safeParse(text.split('.'));
  return data && { time: data[0], id: data[1] };
}

export interface HistoryQuestion {
  owner: string;
  chain?: number;
  token?: string;
  cursor?: string;
  limit: number;
}

/** The payments of a wallet, with those that are still on their way. */
export function createHistory(
  store: Store,
  index: ChainIndex,
  { describe, knownTo }: Holdings,
  explorer: string,
) {
  const shownTime = (seconds: number) => new Date(seconds * 1000).toISOString();

  /** Whether its wallet has sent the payment anew, which then stands in the history by itself. */
  const isReplaced = (report: Report) =>
    index.hasPaid(report, report, report.time - TIMES_DIFFER_S);

  /** Reported payments of a page's span of time that are not on the chain yet, and may never be. */
  const onTheirWay = ({ owner, chain, token }: HistoryQuestion, since: number, before: number) =>
    store
      .all<Report>(
        // Only for the sender: anybody can report a payment that they never make.
        `SELECT * FROM wallet_reports WHERE sender = ?1 AND time >= ?4 AND time < ?5
         AND chain = coalesce(?2, chain) AND token = coalesce(?3, token) ORDER BY time DESC`,
        owner.toLowerCase(),
        chain ?? null,
        token ?? null,
        since,
        before,
      )
      .filter((report) => !index.has(report.chain, report.hash) && !isReplaced(report))
      .map((report) => ({
        chainId: String(report.chain),
        txHash: report.hash,
        fromAddress: report.sender,
        toAddress: report.recipient,
        tokenAddress: report.token,
        amount: report.amount,
        symbol: report.symbol,
        status: 'pending',
        txTime: shownTime(report.time),
        explorerUrl: `${explorer}/tx/${report.hash}`,
      }));

  return {
    async page(chains: Chains, reader: Account, question: HistoryQuestion) {
      const after = question.cursor ? readCursor(question.cursor) : undefined;
      // Unknown tokens show only if asked for or signed for: any contract can claim a payment from or to somebody.
      const { owner, limit, token, chain: only } = question;
      const on = [...chains.keys()].filter((id) => only === undefined || id === only);
      const wanted = token
        ? { among: on.map((chain) => ({ chain, token })) }
        : { among: knownTo(reader, on), signedOn: on };
      const transfers = index.transfersOf({ owner, limit, after, ...wanted });
      const items = await Promise.all(
        transfers.map(async (transfer) => {
          const chain = chains.get(transfer.chain);
          const facts = chain && !transfer.isNft && (await describe(chain, transfer.token));
          return {
            chainId: String(transfer.chain),
            txHash: transfer.hash,
            fromAddress: transfer.sender,
            toAddress: transfer.recipient,
            tokenAddress: transfer.token,
            amount: facts ? inUnits(transfer.amount, facts.decimals) : '1',
            symbol: facts ? facts.symbol : 'NFT',
            status: transfer.status,
            txTime: shownTime(transfer.time),
            explorerUrl: `${explorer}/tx/${transfer.hash}`,
          };
        }),
      );
      const last = transfers.at(-1);
      const hasMore = transfers.length === question.limit;
      const since = hasMore && last ? last.time : 0;
      const waiting = onTheirWay(question, since, after?.time ?? Number.MAX_SAFE_INTEGER);
      return {
        items: [...waiting, ...items].sort((a, b) => b.txTime.localeCompare(a.txTime)),
        cursor: hasMore && last ? writeCursor(last) : null,
        hasMore,
      };
    },

    /** Removes the report of a payment that was sent again under another hash, if both pay the same. */
    dropReplaced(
      {
        chain,
        hash,
        sender,
        former,
      }: Pick<Report, 'chain' | 'hash' | 'sender'> & { former: string },
      decimals: number,
    ) {
      const place = [sender.toLowerCase(), chain, former.toLowerCase()];
      const earlier = store.get<Report>(
        'SELECT * FROM wallet_reports WHERE sender = ? AND chain = ? AND hash = ?',
        ...place,
      );
      const isSame = (made: Transfer) =>
        made.chain === chain &&
        made.sender === earlier?.sender &&
        made.recipient === earlier.recipient &&
        made.token === earlier.token &&
        BigInt(made.amount) === parseUnits(earlier.amount, decimals);
      if (!index.transfersIn(hash.toLowerCase()).some(isSame)) return;
      store.run('DELETE FROM wallet_reports WHERE sender = ? AND chain = ? AND hash = ?', ...place);
    },

    note(report: Omit<Report, 'time'>) {
      store.run(
        'INSERT OR IGNORE INTO wallet_reports VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)',
        report.chain,
        report.hash.toLowerCase() as Hex,
        report.sender.toLowerCase(),
        report.recipient.toLowerCase(),
        report.token || NATIVE,
        report.amount,
        report.symbol,
        Math.floor(Date.now() / 1000),
        report.nonce,
      );
    },
  };
}
