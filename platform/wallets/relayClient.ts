/** The client of the relay between apps and wallets. Large, and needed by few. */
export async function loadRelayClient() {
  // Must be loaded first: it adds the browser functions that the client expects.
  // @ts-expect-error It comes without types, and only its doing counts.
  await import('@walletconnect/react-native-compat');
  return (await import('@walletconnect/universal-provider')).UniversalProvider;
}

/** Whether this device can have wallet apps that open by links. */
export const mayHaveWalletApps = (): boolean => true;

/** The address by which wallets introduce this app to their owners. */
export const ownSite = (webBase: string): string => webBase;
