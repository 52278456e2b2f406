import { registerSessionObserver } from '@/foundation/session/sessionObservers';

let changes = 0;
registerSessionObserver(() => void changes++);

/**
 * For a sign-in that takes its time: whether nobody has signed in or out since. A late approval must not
 * sign anybody in who has long decided otherwise.
 */
export function markSession(): () => boolean {
  const then = changes;
  return () => then === changes;
}
