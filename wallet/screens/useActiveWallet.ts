import { useAuth } from '@/foundation/session/AuthProvider';
import { getActiveEvmWallet, type ActiveEvmWallet } from '@/wallet/core/activeWallet';

/** The wallet that pays and signs, as long as the account has one. */
export function useActiveWallet(): ActiveEvmWallet | undefined {
  const { auth } = useAuth();
  return getActiveEvmWallet(auth?.user, auth?.selectedWalletAddress);
}
