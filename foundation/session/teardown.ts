import { singleFlight } from '@/foundation/flow/singleFlight';
import { withTimeout } from '@/foundation/flow/withTimeout';
import type { AuthData } from './session.types';

/** Everything that belongs to one user and must end with the session, in the order in which it ends. */
const ORDER = [
  // First, so that nobody stays on air during the other steps.
  'lives',
  'aiAssistant',
  'push',
  'im',
  'callKit',
  'okxWallet',
  'walletConnect',
  'walletPreferences',
] as const;
export type TeardownStep = (typeof ORDER)[number];

/** Loads a room's own step, also where the user has not opened the room: an earlier run may have left something. */
export type LoadTeardownStep = () => Promise<(session: AuthData | null) => Promise<void> | void>;
export type TeardownSteps = Partial<Record<TeardownStep, LoadTeardownStep>>;

let steps: TeardownSteps = {};

/** `app/` knows every room, so it names their steps. */
export function setTeardownSteps(known: TeardownSteps): void {
  steps = known;
}

/** Longer than any step's own patience; one that never answers must not keep the user signed in. */
const LONGEST_STEP_MS = 20_000;

async function run(load: LoadTeardownStep, session: AuthData | null): Promise<void> {
  const end = await load();
  await end(session);
}

/**
 * Ends all services of a user, one after another, even if one fails. Runs once for a session: a second run could still
 * be going on when the next session begins.
 */
export const clearLocalSessionForRelogin = singleFlight(
  async (session: AuthData | null): Promise<void> => {
    for (const step of ORDER) {
      const load = steps[step];
      if (!load) continue;
      try {
        await withTimeout(run(load, session), LONGEST_STEP_MS);
      } catch (error) {
        console.warn(`[sessionForceLogout] step "${step}" failed:`, error);
      }
    }
  },
  (session) => session?.accessToken ?? '',
);
