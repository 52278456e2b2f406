import { getAuthMe } from '@/foundation/api/authMe';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { shouldForceLogoutFromApiError } from '@/foundation/session/forceLogout';
import { whileSignedIn } from '@/foundation/session/perAccount';
import { sessionStore } from '@/foundation/session/sessionStore';
import { isSameAddress, requireActiveEvmWallet } from '@/wallet/core/activeWallet';
import { reserveWindowForWallet } from '@/wallet/core/handoff/walletApps';
import type { SignTransactionContext } from '@/wallet/core/signing/signing.types';
import { WalletError } from '@/wallet/core/walletError';

export type Payer = Omit<SignTransactionContext, 'state'>;

const PATIENCE_MS = 3000;

/** Without a valid session nobody could be told of a payment, so no wallet opens. */
export async function requireSession(): Promise<void> {
  await withTimeout(getAuthMe(), PATIENCE_MS).catch((error: unknown) => {
    if (shouldForceLogoutFromApiError(error)) throw new WalletError('signedOut', {}, error);
  });
}

/** Pays from the wallet with this address. To be called at the tap: later, browsers let no wallet open. */
export async function withPayer<Result>(
  address: string,
  run: (payer: Payer) => Promise<Result>,
): Promise<Result> {
  const { auth } = sessionStore.get();
  const wallet = requireActiveEvmWallet(auth?.user, address);
  if (!auth || !isSameAddress(wallet.walletAddress, address)) {
    throw new WalletError('noPayableWallet');
  }
  const closeWallet = reserveWindowForWallet(wallet);
  const isHere = whileSignedIn();
  try {
    await requireSession();
    return await run({
      expectedFrom: wallet.walletAddress,
      walletBindSource: wallet.bindSource,
      loginMethod: auth.loginMethod,
      userId: auth.im.userId,
    });
  } catch (error) {
    // The payment goes on when its payer signs in again; the error doesn't concern the present user.
    throw isHere() ? error : new WalletError('cancelled', {}, error);
  } finally {
    closeWallet();
  }
}
