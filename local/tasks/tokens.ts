/*
 * Keeps a ledger of token rewards per account, in which a balance is never stored but summed from
 * signed entries: earnings are positive, payouts negative. Amounts stay whole millionths from the
 * insert to the sums and become decimal text only on their way out. No timer drives the payouts;
 * reading balances or rows first settles what is due, so both already show the payout.
 */
import type { Account } from '@/local/accounts/accounts';
import type { Wallets } from '@/local/accounts/wallets';
import type { Migration, Store } from '@/local/store/database';
import { numberOf, today } from './days';
import type { Page } from './points';

export const tokensMigrations: Migration[] = [
  {
    name: 'reward tokens',
    sql: `
      CREATE TABLE reward_tokens (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        account INTEGER NOT NULL,
        asset TEXT NOT NULL,
        delta INTEGER NOT NULL,
        kind TEXT NOT NULL,
        about TEXT NOT NULL,
        createdAt INTEGER NOT NULL,
        UNIQUE (account, kind, about, asset)
      );
      CREATE TABLE reward_settlements (period INTEGER PRIMARY KEY);
    `,
  },
];

const ASSETS = ['USDT', 'VORNA'] as const;
export type Asset = (typeof ASSETS)[number];

/** Amounts are counted in millionths. */
export const MILLION = 1_000_000;
/**
 * The bound is inclusive and holds per asset: 5000000 millionths are paid out, 4999999 stay and
 * count towards a later settlement.
 */
const SETTLED_FROM = 5 * MILLION;
const DAYS_BETWEEN_SETTLEMENTS = 3;

/**
 * Pads to seven digits so that one always stands before the point: 50 becomes 0000050, then
 * 0.000050, then 0.00005. The trimming takes the point along when only zeros follow it, so
 * 10000000 gives 10 and 0 gives 0.
 */
export function decimalOf(millionths: number): string {
  const digits = String(Math.abs(millionths)).padStart(7, '0');
  const text = `${digits.slice(0, -6)}.${digits.slice(-6)}`.replace(/\.?0+$/, '');
  return millionths < 0 ? `-${text}` : text;
}

/**
 * English title first, Chinese second; rows() picks by that position. A stored kind without a key
 * here would make rows() throw.
 */
const ENTRIES = {
  exchange: ['Points redeem', '积分兑换'],
  lottery: ['Invite lottery reward', '邀请抽奖奖励'],
  invite_tier: ['Invite reward', '邀请奖励'],
  payout: ['Token settlement', '代币结算'],
} as const;
export type TokenEntry = keyof typeof ENTRIES;

interface TokenRow {
  id: number;
  account: number;
  asset: Asset;
  delta: number;
  kind: TokenEntry;
  about: string;
  createdAt: number;
  availableAfter: number;
}

export type Tokens = ReturnType<typeof createTokens>;

/** Tokens that were earned and wait for their payout. */
export function createTokens(store: Store, wallets: Wallets) {
  // SQL's sum over no rows is null, hence the fallback to 0.
  const availableTo = (account: number, asset: Asset) =>
    store.get<{ sum: number | null }>(
      'SELECT sum(delta) AS sum FROM reward_tokens WHERE account = ? AND asset = ?',
      account,
      asset,
    )?.sum ?? 0;
  /** Adds an entry; false when the same occasion has one already. */
  const addEntry = (
    account: number,
    kind: TokenEntry,
    about: string,
    asset: Asset,
    delta: number,
    at = Date.now(),
  ) =>
    store.run(
      `INSERT OR IGNORE INTO reward_tokens (account, asset, delta, kind, about, createdAt)
       VALUES (?, ?, ?, ?, ?, ?)`,
      account,
      asset,
      delta,
      kind,
      about,
      at,
    ).changes > 0;

  /** Pays out what is due to all payout wallets, every three days; the first request after that sets it off. */
  function settle() {
    // Rounding down puts three consecutive day numbers into one period: 300 to 302 give 100, 303
    // gives 101.
    const period = Math.floor(numberOf(today()) / DAYS_BETWEEN_SETTLEMENTS);
    const last = store.get<{ period: number }>('SELECT period FROM reward_settlements');
    if (last && last.period >= period) return;
    store.transaction(() => {
      store.run('DELETE FROM reward_settlements');
      store.run('INSERT INTO reward_settlements VALUES (?)', period);
      // The very first settlement only records its period, so nothing is paid before a later one.
      if (!last) return;
      for (const account of wallets.withPayout()) {
        for (const asset of ASSETS) {
          const due = availableTo(account, asset);
          // Pays the whole balance, not just the part above the bound. With the period as its
          // occasion, a second payout in the same period would be ignored.
          if (due >= SETTLED_FROM) addEntry(account, 'payout', String(period), asset, -due);
        }
      }
    });
  }

  return {
    addEntry,
    balances(account: Account) {
      settle();
      return ASSETS.map((asset) => ({
        asset,
        available: decimalOf(availableTo(account.id, asset)),
        locked: '0',
        payoutBlocked: false,
      }));
    },
    // The window sum runs before LIMIT applies, so the running balance stays right on later pages
    // too; the id settles the order of entries with equal times.
    rows(account: Account, { page, limit }: Page, isChinese: boolean) {
      settle();
      return store
        .all<TokenRow>(
          `SELECT *, sum(delta) OVER (PARTITION BY asset ORDER BY createdAt, id) AS availableAfter
           FROM reward_tokens WHERE account = ? ORDER BY createdAt DESC, id DESC LIMIT ? OFFSET ?`,
          account.id,
          limit,
          (page - 1) * limit,
        )
        .map(({ id, asset, delta, kind, about, createdAt, availableAfter }) => ({
          id,
          asset,
          delta: decimalOf(delta),
          bizType: kind,
          bizId: about,
          title: ENTRIES[kind][isChinese ? 1 : 0],
          availableAfter: decimalOf(availableAfter),
          lockedAfter: '0',
          createdAt: new Date(createdAt).toISOString(),
        }));
    },
  };
}
