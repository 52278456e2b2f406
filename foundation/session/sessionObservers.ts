import type { AuthData } from './session.types';

export type SessionChange = 'restored' | 'changed';
type Observer = (session: AuthData | null, how: SessionChange) => void;

// In the order of registration; each is told before any screen draws the new session.
const observers = new Set<Observer>();
let latest: { session: AuthData | null; how: SessionChange } | undefined;

function tell(observer: Observer, session: AuthData | null, how: SessionChange) {
  try {
    observer(session, how);
  } catch (error) {
    console.warn('[AuthContext] session observer failed', error);
  }
}

/**
 * Calls the observer at every change of the session, before any screen shows it. One that registers after the start is
 * called with the present session at once.
 */
export function registerSessionObserver(observer: Observer): () => void {
  observers.add(observer);
  if (latest) tell(observer, latest.session, 'restored');
  return () => void observers.delete(observer);
}

export function notifySessionObservers(session: AuthData | null, how: SessionChange): void {
  latest = { session, how };
  for (const observer of observers) tell(observer, session, how);
}
