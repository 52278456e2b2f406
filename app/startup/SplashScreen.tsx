import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ensureImLogin } from '@/chat/session/imSession';
import { getShortestSplashMs } from '@/foundation/config/appConfig';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { useAuth } from '@/foundation/session/AuthProvider';
import { isCurrentSession } from '@/foundation/session/currentAuthRef';
import { notifyApiErrorMayForceLogout } from '@/foundation/session/forceLogout';
import { forgetLeftRecords } from '@/foundation/session/leftRecords';
import { readOwnUser } from '@/foundation/session/ownUser';
import { sessionKeyOf, type AuthData } from '@/foundation/session/session.types';
import { setAuth } from '@/foundation/session/sessionStore';
import { clearLocalSessionForRelogin } from '@/foundation/session/teardown';
import { loadIcons } from '@/foundation/ui/Icon';
import {
  cancelScheduledSplashCoverDismiss,
  scheduleSplashCoverDismiss,
  showSplashCover,
} from './splashCoverState';

/** Opens the tabs or the sign-in at the start, hidden by the cover above it. */
export function SplashScreen() {
  const { auth, isLoading } = useAuth();
  const [hasWaited, setHasWaited] = useState(false);
  const startedKey = useRef<string>(undefined);

  useEffect(() => {
    const timer = setTimeout(() => setHasWaited(true), getShortestSplashMs());
    return () => clearTimeout(timer);
  }, []);

  const decide = useEffectEvent(() => {
    if (!auth) {
      startedKey.current = undefined;
      forgetLeftRecords().catch((error: unknown) => console.warn('[Splash] records left', error));
      cancelScheduledSplashCoverDismiss();
      navigationRef.reset({ index: 0, routes: [{ name: 'Login' }] });
      return;
    }
    const key = sessionKeyOf(auth.im);
    if (startedKey.current === key) return;
    startedKey.current = key;
    navigationRef.reset({ index: 0, routes: [{ name: 'Main' }] });
    scheduleSplashCoverDismiss();
    void resume(auth);
  });
  const imKey = auth && sessionKeyOf(auth.im);
  // Loaded while the cover is still shown. If the login fails, `resume` tries again.
  useEffect(() => void loadIcons().catch(() => undefined), []);
  const fetchChats = useEffectEvent(() => auth && ensureImLogin(auth.im).catch(() => undefined));
  useEffect(() => void fetchChats(), [imKey]);
  useEffect(() => {
    if (hasWaited && !isLoading) decide();
  }, [hasWaited, isLoading, imKey]);

  return null;
}

/** Logs a stored session in to the chat, while the tabs are already shown. */
async function resume(session: AuthData): Promise<void> {
  try {
    await ensureImLogin(session.im);
  } catch (error) {
    console.error('[Splash] IM login failed:', error);
    if (!isCurrentSession(session.im)) return;
    // Push notifications and wallet connections of this user must end with the session.
    await clearLocalSessionForRelogin(session);
    if (!isCurrentSession(session.im)) return;
    setAuth(null);
    showSplashCover();
    if (navigationRef.isReady()) navigationRef.reset({ index: 0, routes: [{ name: 'Login' }] });
    return;
  }
  if (!isCurrentSession(session.im)) return;
  if (session.accessToken) await refreshUser(session);
}

async function refreshUser(session: AuthData): Promise<void> {
  try {
    await readOwnUser();
  } catch (error) {
    console.warn('[Splash] getAuthMe failed:', error);
    notifyApiErrorMayForceLogout(error, session.accessToken);
  }
}
