import { useEffect } from 'react';
import { bindPendingInviteDeepLink } from '@/app/invites/inviteLinkBinding';
import { once } from '@/foundation/flow/once';
import { useAuth } from '@/foundation/session/AuthProvider';
import { getLaunchLink, onAppLink } from '@/platform/links/appLinks';
import { handleVornaDeepLink } from './handleDeepLink';
import { openPendingReplay } from './replayLinks';

/** Read once, also when the component below is mounted again. */
const openLaunchLink = once(async () => {
  const url = await getLaunchLink();
  if (url) await handleVornaDeepLink(url);
});

/** Brings every link to whom it belongs, for the whole life of the app. */
export function DeepLinkBootstrap() {
  const { auth } = useAuth();
  const accessToken = auth?.accessToken;

  useEffect(() => {
    const ends = [onAppLink((url) => void handleVornaDeepLink(url))];
    void openLaunchLink();
    return () => ends.forEach((end) => end());
  }, []);

  useEffect(() => {
    if (!accessToken) return;
    void bindPendingInviteDeepLink();
    void openPendingReplay();
  }, [accessToken]);

  return null;
}
