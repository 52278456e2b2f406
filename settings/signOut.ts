import { navigationRef } from '@/foundation/navigation/navigationRef';
import { singleFlight } from '@/foundation/flow/singleFlight';
import { setSessionActive } from '@/foundation/session/forceLogout';
import type { AuthData } from '@/foundation/session/session.types';
import { clearLocalSessionForRelogin } from '@/foundation/session/teardown';

/** Ends every service of this user, then the session, and leaves nothing to go back to. */
export const signOut = singleFlight(
  async (session: AuthData | null, setAuth: (auth: null) => void): Promise<void> => {
    // The session's own end unbinds the assistant.
    await clearLocalSessionForRelogin(session, { without: ['aiAssistant'] });
    setAuth(null);
    setSessionActive(false);
    navigationRef.reset({ index: 0, routes: [{ name: 'Login', params: { fromLogout: true } }] });
  },
);
