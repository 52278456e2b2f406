import type { AuthData, ImCredentials } from './session.types';
import { sessionKeyOf } from './session.types';

/** The session of this moment for code outside of screens: who is signed in, not which wallet pays. */
export const currentAuthRef: { current: AuthData | null } = { current: null };

/** Whether these credentials still belong to the present session, for answers that come late. */
export function isCurrentSession(im: ImCredentials): boolean {
  const present = currentAuthRef.current;
  return present !== null && sessionKeyOf(present.im) === sessionKeyOf(im);
}
