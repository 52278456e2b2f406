import type { AuthData } from './session.types';

type Observer = (session: AuthData | null, how: 'restored' | 'changed') => void;

// In the order of registration; each is told before any screen draws the new session.
const observers = new Set<Observer>();

/** For services that keep records of the signed-in user: told of every change at once. */
export function registerSessionObserver(observer: Observer): () => void {
  observers.add(observer);
  return () => void observers.delete(observer);
}

export function tellSessionObservers(session: AuthData | null, how: 'restored' | 'changed'): void {
  for (const observer of observers) {
    try {
      observer(session, how);
    } catch (error) {
      console.warn('[AuthContext] session observer failed', error);
    }
  }
}
