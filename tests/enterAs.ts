import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { notifySessionObservers } from '@/foundation/session/sessionObservers';

/** Signs an account in, or the present one out, for tests of data that belong to an account. */
export function enterAs(userId: string | null): void {
  currentAuthRef.current = userId ? ({ user: {}, im: { userId } } as AuthData) : null;
  notifySessionObservers(currentAuthRef.current, 'changed');
}
