import { ensureImLogin } from '@/chat/session/imSession';
import { getImUserSig, type LoginResponse } from '@/foundation/api/account/signIn';
import { normalizeAuthUserFields } from '@/foundation/api/userRecord';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { isCurrentSession } from '@/foundation/session/currentAuthRef';
import type { AuthData, LoginMethod } from '@/foundation/session/session.types';
import { setAuth } from '@/foundation/session/sessionStore';
import { clearLocalSessionForRelogin } from '@/foundation/session/teardown';

/**
 * Stores a new session and opens the tabs. When the chat refuses the user, the session is removed again and this
 * fails.
 */
export async function enterApp(session: AuthData): Promise<void> {
  setAuth(session);
  try {
    await ensureImLogin(session.im);
  } catch (error) {
    // After a failed login the user must not be signed in at the next start.
    if (isCurrentSession(session.im)) {
      await clearLocalSessionForRelogin(session);
      setAuth(null);
    }
    throw error;
  }
  if (!isCurrentSession(session.im)) return;
  navigationRef.reset({ index: 0, routes: [{ name: 'Main' }] });
}

/** The end of every sign-in that the server answered: provider, wallet or wallet app. */
export async function finishSignIn(
  response: LoginResponse,
  loginMethod: LoginMethod,
  /** False once another sign-in or a sign-out has happened meanwhile. */
  isWanted: () => boolean,
): Promise<void> {
  const im = await getImUserSig(response.accessToken);
  if (!isWanted()) return;
  const session: AuthData = {
    user: normalizeAuthUserFields(response.user),
    im,
    accessToken: response.accessToken,
    loginMethod,
    isNewUser: response.isNewUser,
  };
  await enterApp(session);
}
