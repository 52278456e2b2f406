export const WALLET_FAILED = { failed: 'walletError.requestFailed' } as const;

/** Of everything that is read of wallets: a payment makes all of it stale. */
export const walletKey = ['wallet'] as const;
