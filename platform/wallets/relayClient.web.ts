export const loadRelayClient = async () =>
  (await import('@walletconnect/universal-provider')).UniversalProvider;

/** Phones and tablets. Desktop browsers may leave the page for a link that nothing takes. */
export const mayHaveWalletApps = (): boolean => matchMedia('(pointer: coarse)').matches;

/** Wallets warn of a page that names another address than its own. */
export const ownSite = (_webBase: string): string => window.location.origin;
