import { registerSessionObserver } from '@/foundation/session/sessionObservers';

let changes = 0;
registerSessionObserver(() => void changes++);

/**
 * Returns a function that tells whether nobody has signed in or out since. A late approval must not sign in a user who
 * has decided otherwise.
 */
export function markSession(): () => boolean {
  const then = changes;
  return () => then === changes;
}
