import type { TeardownSteps } from '@/foundation/session/teardown';

/** What each room ends with the session. The order is the session's own. */
export const teardownSteps: TeardownSteps = {
  push: async () => (await import('@/chat/session/pushRegistration')).unregisterTencentPush,
  im: async () => (await import('@/chat/session/imSession')).logoutTencentIM,
  okxWallet: async () =>
    (await import('@/wallet/core/signing/okxAddress')).forgetOkxConnectedAddress,
  walletConnect: async () => (await import('@/wallet/core/walletSession')).disconnectWallet,
  pendingWalletTransfer: async () => {
    const { dropTransfer } = await import('@/wallet/core/transfer/pendingTransfer');
    return () => dropTransfer();
  },
  walletPreferences: async () => {
    const { forgetPreferencesOf } = await import('@/wallet/core/signing/signingPreferences');
    const { forgetTokenRows } = await import('@/wallet/core/assets/tokenRows');
    return async (session) => {
      await forgetPreferencesOf(session);
      await forgetTokenRows(session);
    };
  },
};
