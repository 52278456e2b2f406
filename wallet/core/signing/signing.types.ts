import type { LoginMethod } from '@/foundation/session/session.types';
import type { WalletBindSource } from '../activeWallet';

/** Who signs a payment, and what is known of the payment should the answer come too late. */
export interface SignTransactionContext {
  /** The wallet that the transaction was built for. */
  expectedFrom: string;
  /** Of that wallet; null for one whose record does not say. */
  walletBindSource: WalletBindSource | null;
  loginMethod: LoginMethod;
  /** The chat's user id. */
  userId: string;
  transferRecovery?: TransferRecoveryInfo;
  /** Told under which name a late answer will come, before the wallet is asked. */
  onHandOff?(state: string): Promise<void>;
}

/** Signed, and still to be sent; or sent by the wallet itself. */
export type SignTransactionResult = { signedTx: string } | { txHash: string };

/** All that it takes to finish a transfer whose page is gone. */
export interface TransferRecoveryInfo {
  from: string;
  chainId: string;
  rpcUrls: readonly string[];
  preferUrl: string;
  toAddress: string;
  /** Decimal text, as the user has entered it. */
  amount: string;
  symbol: string;
  /** Left out for the chain's own coin. */
  tokenAddress?: string;
  /** Who is told in the chat; left out when nobody is. */
  peerUserId?: string;
}
