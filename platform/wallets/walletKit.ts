export interface WalletKit {
  connect(walletId?: string): Promise<{
    walletAddress: string;
    signMessage(text: string): Promise<string>;
  }>;
}

/** The wallet-connection kit needs its relay on the internet; this build carries none. */
export const walletKit: WalletKit | undefined = undefined;
