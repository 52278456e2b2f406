import type { Migration } from '@/local/store/database';

export const redpacketMigrations: Migration[] = [
  {
    name: 'red packets',
    sql: `
      CREATE TABLE redpackets (
        id TEXT PRIMARY KEY, creator INTEGER NOT NULL, payer TEXT NOT NULL,
        chain INTEGER NOT NULL, token TEXT NOT NULL, symbol TEXT NOT NULL, decimals INTEGER NOT NULL,
        type TEXT NOT NULL, count INTEGER NOT NULL, total TEXT NOT NULL, deposit TEXT NOT NULL,
        chatType TEXT NOT NULL, chatId TEXT NOT NULL, coverText TEXT NOT NULL,
        target INTEGER, targetNickname TEXT,
        status TEXT NOT NULL, fundHash TEXT, refund TEXT,
        createdAt INTEGER NOT NULL, expiresAt INTEGER NOT NULL,
        UNIQUE (chain, fundHash)
      );
      CREATE INDEX redpackets_by_creator ON redpackets (creator, createdAt);
      CREATE INDEX redpackets_by_end ON redpackets (status, expiresAt);
      CREATE TABLE redpacket_shares (
        packet TEXT NOT NULL, place INTEGER NOT NULL, amount TEXT NOT NULL,
        claimer INTEGER, claimedAt INTEGER,
        PRIMARY KEY (packet, place), UNIQUE (packet, claimer)
      ) WITHOUT ROWID;
      CREATE INDEX redpacket_shares_by_claimer ON redpacket_shares (claimer, claimedAt);
    `,
  },
  {
    name: 'red packets: the nonce of their payment',
    sql: 'ALTER TABLE redpackets ADD COLUMN fundNonce INTEGER',
  },
];

export interface Redpacket {
  id: string;
  /** The account that gives it, and the wallet that pays for it. */
  creator: number;
  payer: string;
  chain: number;
  /** A contract's address, or `NATIVE`. */
  token: string;
  symbol: string;
  decimals: number;
  type: 'lucky' | 'average' | 'exclusive';
  count: number;
  /** In the smallest unit, like `deposit` (the fees for paying out) and `refund`. */
  total: string;
  deposit: string;
  refund: string | null;
  chatType: 'group' | 'c2c';
  chatId: string;
  coverText: string;
  /** The only account that may claim an exclusive red packet. */
  target: number | null;
  targetNickname: string | null;
  /** "paying" from the report of its payment until the chain has made it. */
  status: 'created' | 'paying' | 'funded' | 'completed' | 'expired' | 'refunded' | 'failed';
  fundHash: string | null;
  /** By which the payment is found if its wallet sends it again; null where the chain didn't know it when reported. */
  fundNonce: number | null;
  createdAt: number;
  expiresAt: number;
}

export interface Share {
  packet: string;
  place: number;
  amount: string;
  claimer: number | null;
  claimedAt: number | null;
}

export const claimIdOf = ({ packet, place }: Pick<Share, 'packet' | 'place'>) =>
  `${packet}-${place}`;
