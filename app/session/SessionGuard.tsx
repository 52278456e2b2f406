import { useEffect } from 'react';
import { subscribeImKickedOut } from '@/chat/session/imSession';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { useAuth } from '@/foundation/session/AuthProvider';
import {
  requestForceLogout,
  runDefaultForceLogout,
  setSessionActive,
  setSessionForceLogoutHandler,
} from '@/foundation/session/forceLogout';
import { sessionStore, setAuth } from '@/foundation/session/sessionStore';
import { triggerUcDailySignIn } from '@/tasks/dailySignIn';

function backToLogin() {
  if (!navigationRef.isReady()) return;
  navigationRef.reset({ index: 0, routes: [{ name: 'Login', params: { fromLogout: true } }] });
}

/** Ties what must follow the session to it, whichever screen is open. */
export function SessionLifecycleGuard() {
  const { auth } = useAuth();
  const { accessToken, im, user } = auth ?? {};
  const isActive = !!accessToken && !!im;

  useEffect(() => setSessionActive(isActive), [isActive, accessToken]);

  useEffect(() => {
    setSessionForceLogoutHandler((event) =>
      runDefaultForceLogout(event, sessionStore.get().auth, setAuth, backToLogin),
    );
    return () => setSessionForceLogoutHandler(null);
  }, []);

  const imUserId = im?.userId;
  const userSig = im?.userSig;
  useEffect(() => {
    if (!imUserId || !accessToken) return undefined;
    return subscribeImKickedOut(
      (kickType) => void requestForceLogout({ source: 'im_kicked', kickType }),
    );
  }, [imUserId, userSig, accessToken]);

  const userId = String(user?.id ?? imUserId ?? '');
  useEffect(() => {
    if (accessToken && userId) void triggerUcDailySignIn(userId);
  }, [accessToken, userId]);

  return null;
}
