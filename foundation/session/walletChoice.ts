import type { AuthData, AuthUser } from './session.types';

const same = (a: string | null | undefined, b: string | null | undefined) =>
  (a ?? '').trim().toLowerCase() === (b ?? '').trim().toLowerCase();

const filled = (address: string | null | undefined) => address?.trim() || null;

/** The wallet that pays unless the user chooses another. */
function defaultWalletAddress({ wallets, walletAddress }: AuthUser): string | null {
  const evm = wallets.filter((wallet) => wallet.chainType === 'evm');
  const preferred = evm.find((wallet) => wallet.isPrimary) ?? evm[0];
  if (preferred) return filled(preferred.walletAddress);
  // An account from before there were lists has one address; one with Solana wallets alone has none.
  return wallets.length === 0 ? filled(walletAddress) : null;
}

/** The candidate if the user owns it, else their default wallet. */
export function getActiveEvmWalletAddress(
  user: AuthUser,
  candidate?: string | null,
): string | null {
  if (filled(candidate)) {
    const owned = user.wallets.find(
      (wallet) => wallet.chainType === 'evm' && same(wallet.walletAddress, candidate),
    );
    if (owned) return filled(owned.walletAddress);
    if (user.wallets.length === 0 && same(user.walletAddress, candidate)) {
      return filled(user.walletAddress);
    }
  }
  return defaultWalletAddress(user);
}

export function withResolvedSelectedWallet(session: AuthData, candidate?: string | null): AuthData {
  const chosen = filled(candidate) ?? session.selectedWalletAddress;
  return { ...session, selectedWalletAddress: getActiveEvmWalletAddress(session.user, chosen) };
}

export const hasDefaultWallet = ({ user, selectedWalletAddress }: AuthData) =>
  same(selectedWalletAddress, defaultWalletAddress(user));
