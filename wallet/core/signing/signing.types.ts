import type { LoginMethod } from '@/foundation/session/session.types';
import type { WalletBindSource } from '../activeWallet';

/** Who signs a payment. */
export interface SignTransactionContext {
  /** The wallet that the transaction was built for. */
  expectedFrom: string;
  /** Of that wallet; null for one whose record does not say. */
  walletBindSource: WalletBindSource | null;
  loginMethod: LoginMethod;
  /** The chat's user id. */
  userId: string;
  /** Under which a wallet app's answer comes, also when nobody waits for it any more. */
  state?: string;
  /** False once its payer has left: then no wallet is asked any more. */
  isWanted?(): boolean;
  /**
   * Before a wallet gets the payment, which waits for it; then once more with the name by which a session is asked
   * again: see `resumeWalletRequest`.
   */
  onAsking?(request?: string): Promise<void>;
}

/** Signed, and still to be sent; or sent by the wallet itself. */
export type SignTransactionResult = { signedTx: string } | { txHash: string };
