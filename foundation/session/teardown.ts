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

export function registerTeardownStep(step: TeardownStep, run: Run): void {
  steps.set(step, run);
}

/** Ends every per-user service, one after another; a step that fails does not keep the next from running. */
export async function clearLocalSessionForRelogin(
  session: AuthData | null,
  { without = [] }: { without?: readonly TeardownStep[] } = {},
): Promise<void> {
  for (const step of ORDER) {
    if (without.includes(step)) continue;
    try {
      await steps.get(step)?.(session);
    } catch (error) {
      console.warn(`[sessionForceLogout] step "${step}" failed:`, error);
    }
  }
}
