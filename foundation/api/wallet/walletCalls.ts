export const WALLET_FAILED = { failed: 'walletError.requestFailed' } as const;

/** The query key of all wallet data, which every payment makes stale. */
export const walletKey = ['wallet'] as const;
