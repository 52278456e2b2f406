import { isAuthSessionExpiredError } from '@/foundation/api/refusals';
import { deleteAccount } from '@/foundation/api/userCentre';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { singleFlight } from '@/foundation/flow/singleFlight';
import { setSessionActive, withoutForcedLogout } from '@/foundation/session/forceLogout';
import type { AuthData } from '@/foundation/session/session.types';
import { clearLocalSessionForRelogin } from '@/foundation/session/teardown';

/** Ends every service of this user, then the session, and leaves nothing to go back to. */
export const signOut = singleFlight(
  async (session: AuthData | null, setAuth: (auth: null) => void): Promise<void> => {
    await clearLocalSessionForRelogin(session);
    setAuth(null);
    setSessionActive(false);
    navigationRef.reset({ index: 0, routes: [{ name: 'Login', params: { fromLogout: true } }] });
  },
);

/** Gives up the account, then leaves; whose session has ended already is only shown out. */
export const endAccount = (session: AuthData, setAuth: (auth: null) => void): Promise<void> =>
  withoutForcedLogout(async () => {
    try {
      await deleteAccount();
    } catch (error) {
      if (!isAuthSessionExpiredError(error)) throw error;
    }
    await signOut(session, setAuth);
  });
