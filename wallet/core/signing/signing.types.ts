import type { LoginMethod } from '@/foundation/session/session.types';
import type { WalletBindSource } from '@/wallet/core/activeWallet';

/** The wallet and the user who sign a payment, and how the payment page follows it. */
export interface SignTransactionContext {
  /** The wallet that the transaction was built for. */
  expectedFrom: string;
  /** How that wallet was bound; null when its record does not say. */
  walletBindSource: WalletBindSource | null;
  loginMethod: LoginMethod;
  /** The chat's user id. */
  userId: string;
  /** The id by which a wallet app's answer is found, also after its hand-off has ended. */
  state?: string;
  /** False once the payer has left: then no wallet is asked any more. */
  isWanted?(): boolean;
  /**
   * Called, and awaited, before a wallet gets the payment; then once more with the id by which a session is asked for
   * the answer again: see `resumeWalletRequest`.
   */
  onAsking?(request?: string): Promise<void>;
}

/** Signed, and still to be sent; or sent by the wallet itself. */
export type SignTransactionResult = { signedTx: string } | { txHash: string };
