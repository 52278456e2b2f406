import { withTimeout } from '@/foundation/flow/withTimeout';
import type { AuthData } from './session.types';

/**
 * Everything that belongs to one user and must end with the session, in the order in which it ends.
 * A service registers its own step; the order is decided here alone.
 */
const ORDER = [
  'aiAssistant',
  'push',
  'im',
  'callKit',
  'callKitState',
  'walletSigning',
  'okxWallet',
  'walletConnect',
  'pendingWalletTransfer',
  'walletPreferences',
] as const;
export type TeardownStep = (typeof ORDER)[number];

type Run = (session: AuthData | null) => Promise<void> | void;
const steps = new Map<TeardownStep, Run>();

/** Longer than any step's own patience; one that never answers must not keep the user signed in. */
const LONGEST_STEP_MS = 20_000;

/** To be called as the app starts: a step also removes what an earlier run of the app has left. */
export function registerTeardownStep(step: TeardownStep, run: Run): void {
  steps.set(step, run);
}

/** Ends every per-user service, one after another, whether or not the one before has succeeded. */
export async function clearLocalSessionForRelogin(
  session: AuthData | null,
  { without = [] }: { without?: readonly TeardownStep[] } = {},
): Promise<void> {
  for (const step of ORDER) {
    if (without.includes(step)) continue;
    try {
      await withTimeout(Promise.resolve(steps.get(step)?.(session)), LONGEST_STEP_MS);
    } catch (error) {
      console.warn(`[sessionForceLogout] step "${step}" failed:`, error);
    }
  }
}
