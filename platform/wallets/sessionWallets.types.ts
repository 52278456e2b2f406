/** A wallet that answers requests for as long as its session lasts. */
export interface WalletSession {
  /** As EIP-1193 has it; a refusal by the user carries the code 4001. */
  request(method: string, params: readonly unknown[], chainId?: number): Promise<unknown>;
  end(): Promise<void>;
}

export interface SessionWallet {
  name: string;
  connect(): Promise<WalletSession>;
}

export interface SessionWalletSettings {
  /** Of the public registry of wallets; left out where the user may take any. */
  walletId?: string;
  /** Where the pages of this build stand. */
  webBase: string;
}

/** The wallets that can be reached by a session on this device. */
export type FindSessionWallets = (settings: SessionWalletSettings) => Promise<SessionWallet[]>;
