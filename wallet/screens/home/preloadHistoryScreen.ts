/** Whoever pays while the network goes is led there, and its code would have to come over the same network. */
export function preloadHistoryScreen(): void {
  import('./WalletTransactionHistoryScreen').catch(() => undefined);
}
