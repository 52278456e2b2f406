import { randomBytes, randomInt } from 'node:crypto';
import type { Migration, Store } from '@/local/store/database';
import { isAllowedName } from './personNames';

export interface Account {
  id: number;
  /** The id under which the chat service knows this person: 32 hexadecimal digits. */
  imUserId: string;
  name: string;
  email: string | null;
  /** The public id by which others find this person. */
  vornaId: string | null;
  vornaIdChanges: number;
  /** ISO date from which the public id may change again. */
  vornaIdChangeableAt: string | null;
  profileImage: string | null;
  description: string | null;
  gender: string | null;
  region: string | null;
  status: 'active' | 'inactive' | 'suspended' | 'deleted';
  /** The end of a ban in milliseconds: `FOREVER` where it has none, null for accounts suspended by hand. */
  suspendedUntil: number | null;
  /** The end of a mute in milliseconds: until then this person reads, but writes nothing. */
  mutedUntil: number | null;
  /** Milliseconds; 0 for accounts older than this column. */
  createdAt: number;
}

export const FOREVER = Number.MAX_SAFE_INTEGER;

export type AccountChanges = Partial<Omit<Account, 'id' | 'imUserId' | 'createdAt'>>;

export const accountMigrations: Migration[] = [
  {
    name: 'accounts',
    sql: `
      CREATE TABLE accounts (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        imUserId TEXT NOT NULL UNIQUE,
        name TEXT NOT NULL,
        email TEXT UNIQUE COLLATE NOCASE,
        vornaId TEXT UNIQUE,
        vornaIdChanges INTEGER NOT NULL DEFAULT 0,
        vornaIdChangeableAt TEXT,
        profileImage TEXT,
        description TEXT,
        gender TEXT,
        region TEXT,
        status TEXT NOT NULL DEFAULT 'active'
      );
      INSERT INTO sqlite_sequence (name, seq) VALUES ('accounts', 100000);
    `,
  },
  {
    name: 'accounts: since when',
    sql: 'ALTER TABLE accounts ADD COLUMN createdAt INTEGER NOT NULL DEFAULT 0',
  },
  {
    name: 'accounts: bans and mutes',
    sql: `
      ALTER TABLE accounts ADD COLUMN suspendedUntil INTEGER;
      ALTER TABLE accounts ADD COLUMN mutedUntil INTEGER;
    `,
  },
];

const COLUMNS = [
  'name',
  'email',
  'vornaId',
  'vornaIdChanges',
  'vornaIdChangeableAt',
  'profileImage',
  'description',
  'gender',
  'region',
  'status',
  'suspendedUntil',
  'mutedUntil',
] as const satisfies readonly (keyof AccountChanges)[];

export const isMuted = ({ mutedUntil }: Account): boolean => (mutedUntil ?? 0) > Date.now();

export const VORNA_ID = /^[a-z][a-z0-9_]{5,19}$/;

/** Reserved: the app's own links have these words in the place of a Vorna ID. */
const LINK_WORDS = ['callback', 'invite', 'profile', 'replay', 'replays', 'wallet'];
/** Reserved: whoever had one of these could pose as Vorna's own people. */
const OFFICIAL =
  /^(vorna)?(admins?|administrator|moderators?|official|operator|security|staff|system|(customer)?(support|service|care)|help(desk|center)?)(team)?$/;

const isReserved = (vornaId: string): boolean =>
  LINK_WORDS.includes(vornaId) ||
  OFFICIAL.test(vornaId.replaceAll('_', '').replaceAll('0', 'o')) ||
  !isAllowedName(vornaId);

export type Accounts = ReturnType<typeof createAccounts>;

/** The people of the system: one record for the core API and the chat service. */
export function createAccounts(store: Store) {
  const listeners = new Set<(account: Account) => void>();
  // Cached, because every message looks up its sender; the records are few and small.
  const byImId = new Map<string, Account>();
  store.onRollback(() => byImId.clear());

  const keep = (account: Account | undefined) => {
    if (account) byImId.set(account.imUserId, account);
    return account;
  };
  const byImUserId = (imUserId: string) =>
    byImId.get(imUserId) ??
    keep(store.get<Account>('SELECT * FROM accounts WHERE imUserId = ?', imUserId));
  const byId = (id: number) => keep(store.get<Account>('SELECT * FROM accounts WHERE id = ?', id));

  const isTaken = (vornaId: string) => isReserved(vornaId) || byVornaId(vornaId) !== undefined;
  const byVornaId = (vornaId: string) =>
    keep(
      store.get<Account>('SELECT * FROM accounts WHERE vornaId = ?', vornaId.trim().toLowerCase()),
    );

  return {
    byImUserId,
    byId,
    byVornaId,
    isTaken,
    /** Digits are an account id; 32 hexadecimal digits, with hyphens or without, an IM user id. */
    byAnyId(id: string): Account | undefined {
      const plain = id.trim().replaceAll('-', '').toLowerCase();
      if (/^[0-9a-f]{32}$/.test(plain)) return byImUserId(plain);
      return /^\d{1,15}$/.test(plain) ? byId(Number(plain)) : undefined;
    },
    byEmail: (email: string) =>
      keep(store.get<Account>('SELECT * FROM accounts WHERE email = ?', email.trim())),

    /** A free Vorna ID made from the name, so that new people can be found at once; they can change it. */
    freeVornaId(name: string): string {
      const latin = name.normalize('NFKD').toLowerCase().replace(/\p{M}/gu, '');
      const words = latin.replace(/[^a-z0-9]+/g, '_').replace(/^[^a-z]+/, '');
      const own = words.slice(0, 13).replace(/_$/, '');
      // A long name may begin like one of Vorna's own, which stay reserved with any number.
      const stem = own && isAllowedName(own) ? own : 'vorna';
      let id = stem;
      while (!VORNA_ID.test(id) || isTaken(id)) id = `${stem}_${randomInt(100_000, 1_000_000)}`;
      return id;
    },

    create(details: AccountChanges & { name: string }): Account {
      const { lastInsertRowid } = store.run(
        `INSERT INTO accounts (imUserId, createdAt, ${COLUMNS.join(', ')})
         VALUES (?, ?, ${COLUMNS.map(() => '?').join(', ')})`,
        randomBytes(16).toString('hex'),
        Date.now(),
        ...COLUMNS.map((column) => {
          if (column === 'vornaIdChanges') return details.vornaIdChanges ?? 0;
          return details[column] ?? (column === 'status' ? 'active' : null);
        }),
      );
      const account = byId(lastInsertRowid);
      if (!account) throw new Error('The new account was not kept');
      return account;
    },

    update(id: number, changes: AccountChanges): Account {
      const changed = COLUMNS.filter((column) => changes[column] !== undefined);
      if (changed.length > 0) {
        store.run(
          `UPDATE accounts SET ${changed.map((column) => `${column} = ?`).join(', ')} WHERE id = ?`,
          ...changed.map((column) => changes[column] ?? null),
          id,
        );
      }
      const account = byId(id);
      if (!account) throw new Error(`There is no account ${id}`);
      for (const listener of listeners) listener(account);
      return account;
    },

    onChanged(listener: (account: Account) => void): () => void {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
