/** Loaded ahead: a user who loses the network while paying is led to this page. */
export function preloadHistoryScreen(): void {
  import('./WalletTransactionHistoryScreen').catch(() => undefined);
}
