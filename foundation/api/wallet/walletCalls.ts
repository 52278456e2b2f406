export const WALLET_FAILED = { failed: 'walletError.requestFailed' } as const;
