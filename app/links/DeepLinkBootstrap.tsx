import { useEffect } from 'react';
import { bindPendingInviteDeepLink } from '@/app/invites/inviteLinkBinding';
import { useAuth } from '@/foundation/session/AuthProvider';
import { onForeground } from '@/platform/device/appState';
import { getLaunchLink, onAppLink } from '@/platform/links/appLinks';
import { retryPendingOkxWalletCallbacks } from '@/wallet/core/walletLinks';
import { handleVornaDeepLink } from './linkRouter';
import { openPendingReplay } from './replayLinks';

let launchLink: Promise<void> | undefined;

/** Brings every link to whom it belongs, for the whole life of the app. */
export function DeepLinkBootstrap() {
  const { auth } = useAuth();
  const accessToken = auth?.accessToken;

  useEffect(() => {
    const ends = [
      onAppLink((url) => void handleVornaDeepLink(url)),
      onForeground(() => void retryPendingOkxWalletCallbacks()),
    ];
    // Read once, also when this component is mounted again.
    launchLink ??= getLaunchLink().then((url) => (url ? handleVornaDeepLink(url) : undefined));
    return () => ends.forEach((end) => end());
  }, []);

  useEffect(() => {
    if (!accessToken) return;
    void bindPendingInviteDeepLink();
    void openPendingReplay();
  }, [accessToken]);

  return null;
}
