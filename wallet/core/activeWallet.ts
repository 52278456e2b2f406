import type { AuthUser } from '@/foundation/session/session.types';
import { getActiveEvmWalletAddress } from '@/foundation/session/walletChoice';
import { WalletError } from './walletError';

export const WALLET_BIND_SOURCES = [
  'web3auth',
  'okx',
  'tokenpocket',
  'binance',
  'walletconnect',
  'import',
] as const;
/** How a wallet was bound, and so how it signs. */
export type WalletBindSource = (typeof WALLET_BIND_SOURCES)[number];

/** The wallet that pays and signs. */
export interface ActiveEvmWallet {
  /** Missing for the one address of an account from before there were lists. */
  id?: number;
  walletAddress: string;
  bindSource: WalletBindSource | null;
}

const asBindSource = (value: string | null | undefined): WalletBindSource | null =>
  WALLET_BIND_SOURCES.find((source) => source === value) ?? null;

export const isSameAddress = (one: string | null | undefined, other: string | null | undefined) =>
  !!one?.trim() && one.trim().toLowerCase() === other?.trim().toLowerCase();

/** The selected wallet, else the primary one, else the first; never one of another kind of chain. */
export function getActiveEvmWallet(
  user: AuthUser | null | undefined,
  selectedAddress?: string | null,
): ActiveEvmWallet | undefined {
  const walletAddress = user && getActiveEvmWalletAddress(user, selectedAddress);
  if (!walletAddress) return undefined;
  const wallet = user.wallets.find(
    (one) => one.chainType === 'evm' && isSameAddress(one.walletAddress, walletAddress),
  );
  return wallet
    ? { id: wallet.id, walletAddress, bindSource: asBindSource(wallet.bindSource) }
    : { walletAddress, bindSource: asBindSource(user.walletBindSource) };
}

/** Fails where the user has to choose or to add a wallet first. */
export function requireActiveEvmWallet(
  user: AuthUser | null | undefined,
  selectedAddress?: string | null,
): ActiveEvmWallet {
  const wallet = getActiveEvmWallet(user, selectedAddress);
  if (wallet) return wallet;
  throw new WalletError(user?.wallets.length ? 'noPayableWallet' : 'noWallet');
}
