import { randomBytes } from 'node:crypto';
import { getAddress, isAddress, verifyMessage, type Hex } from 'viem';
import { isSolanaAddress, isSignedBySolana } from './solana';
import type { Migration, Store } from '@/local/store/database';
import type { Account } from './accounts';

export const walletMigrations: Migration[] = [
  {
    name: 'wallets',
    sql: `
      CREATE TABLE wallets (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        account INTEGER NOT NULL,
        chainType TEXT NOT NULL,
        walletAddress TEXT NOT NULL UNIQUE COLLATE NOCASE,
        isPrimary INTEGER NOT NULL,
        bindSource TEXT NOT NULL
      );
      CREATE INDEX wallets_by_account ON wallets (account);
      CREATE TABLE wallet_nonces (
        walletAddress TEXT NOT NULL COLLATE NOCASE,
        purpose TEXT NOT NULL,
        message TEXT NOT NULL,
        expiresAt INTEGER NOT NULL,
        PRIMARY KEY (walletAddress, purpose)
      );
    `,
  },
  {
    name: 'wallets: every text that was asked for',
    sql: `
      DROP TABLE wallet_nonces;
      CREATE TABLE wallet_nonces (
        message TEXT PRIMARY KEY,
        walletAddress TEXT NOT NULL COLLATE NOCASE,
        purpose TEXT NOT NULL,
        expiresAt INTEGER NOT NULL
      ) WITHOUT ROWID;
    `,
  },
  {
    name: 'wallets: texts by their end',
    sql: 'CREATE INDEX wallet_nonces_by_end ON wallet_nonces (expiresAt)',
  },
  {
    name: 'wallets that rewards are paid to',
    sql: `CREATE TABLE payout_wallets (
      account INTEGER PRIMARY KEY,
      walletAddress TEXT NOT NULL UNIQUE,
      bindSource TEXT NOT NULL
    )`,
  },
];

const NONCE_LIFETIME_MS = 10 * 60 * 1000;

interface WalletRow {
  id: number;
  account: number;
  chainType: string;
  walletAddress: string;
  isPrimary: number;
  bindSource: string;
}

interface PayoutRow {
  account: number;
  walletAddress: string;
  bindSource: string;
}

export type Purpose = 'login' | 'bind';
export type ChainType = 'evm' | 'solana';
export type Wallets = ReturnType<typeof createWallets>;

/** Wallets bound to accounts, each proved by a signature. */
export function createWallets(store: Store) {
  const byAddress = (address: string) =>
    store.get<WalletRow>('SELECT * FROM wallets WHERE walletAddress = ?', address);
  return {
    isUsable: (address: string, chain: ChainType = 'evm') =>
      chain === 'solana' ? isSolanaAddress(address) : isAddress(address, { strict: false }),
    ownerOf: (address: string) => byAddress(address)?.account,
    of(account: Account) {
      return store
        .all<WalletRow>('SELECT * FROM wallets WHERE account = ? ORDER BY id', account.id)
        .map(({ account: _owner, isPrimary, ...wallet }) => ({
          ...wallet,
          isPrimary: isPrimary === 1,
        }));
    },

    /** A text that only this wallet can sign for this purpose, once. */
    nonce(address: string, purpose: Purpose): string {
      const what =
        purpose === 'login' ? 'Sign in to Vorna' : 'Bind this wallet to your Vorna account';
      const message = `${what}\n\nWallet: ${address}\nNonce: ${randomBytes(16).toString('hex')}`;
      store.run('DELETE FROM wallet_nonces WHERE expiresAt <= ?', Date.now());
      // Beside the earlier ones: anybody may ask for a text, also for somebody else's wallet.
      store.run(
        'INSERT INTO wallet_nonces VALUES (?, ?, ?, ?)',
        message,
        address,
        purpose,
        Date.now() + NONCE_LIFETIME_MS,
      );
      return message;
    },
    async isSigned(
      address: string,
      purpose: Purpose,
      message: string,
      signature: string,
      chain: ChainType = 'evm',
    ) {
      const { changes } = store.run(
        'DELETE FROM wallet_nonces WHERE walletAddress = ? AND purpose = ? AND message = ? AND expiresAt > ?',
        address,
        purpose,
        message,
        Date.now(),
      );
      if (changes === 0) return false;
      if (chain === 'solana') return isSignedBySolana(address, message, signature);
      const proof = { address: getAddress(address), message, signature: signature as Hex };
      return verifyMessage(proof).catch(() => false);
    },

    bind(account: Account, address: string, bindSource: string) {
      const isFirst = !store.get('SELECT 1 AS found FROM wallets WHERE account = ?', account.id);
      store.run(
        `INSERT INTO wallets (account, chainType, walletAddress, isPrimary, bindSource) VALUES (?, 'evm', ?, ?, ?)`,
        account.id,
        getAddress(address),
        isFirst ? 1 : 0,
        bindSource,
      );
    },
    /** The wallets of a deleted account may sign in afresh or join another one. */
    release(account: Account) {
      store.run('DELETE FROM wallets WHERE account = ?', account.id);
      store.run('DELETE FROM payout_wallets WHERE account = ?', account.id);
    },

    /** Where reward tokens go: one wallet for each account, and for good. It pays for nothing here. */
    payoutOf(account: Account) {
      const row = store.get<PayoutRow>(
        'SELECT * FROM payout_wallets WHERE account = ?',
        account.id,
      );
      if (!row) return [];
      const { walletAddress, bindSource } = row;
      return [
        { id: -row.account, chainType: 'solana', walletAddress, isPrimary: true, bindSource },
      ];
    },
    /** False when the account has another one, or the wallet another account. */
    bindPayout(account: Account, address: string, bindSource: string): boolean {
      const sql = 'INSERT OR IGNORE INTO payout_wallets VALUES (?, ?, ?)';
      store.run(sql, account.id, address, bindSource);
      return this.payoutOf(account)[0]?.walletAddress === address;
    },
    withPayout: () =>
      store.all<PayoutRow>('SELECT * FROM payout_wallets').map(({ account }) => account),

    makePrimary(account: Account, address: string) {
      return store.transaction(() => {
        if (byAddress(address)?.account !== account.id) return undefined;
        store.run('UPDATE wallets SET isPrimary = 0 WHERE account = ?', account.id);
        store.run('UPDATE wallets SET isPrimary = 1 WHERE walletAddress = ?', address);
        return byAddress(address)?.walletAddress;
      });
    },
  };
}
