import { getAuthMe } from '@/foundation/api/authMe';
import { mergeAuthUser } from '@/foundation/api/userRecord';
import { AppError } from '@/foundation/errors/appError';
import { myId, whileSignedIn } from './perAccount';
import type { AuthUser } from './session.types';
import { sessionStore, setAuth } from './sessionStore';

/** Counts the readings and changes of the user's record. */
let latest = 0;
/** The one that the stored record stands for. */
let stored = 0;

/**
 * Returns a function that changes the stored user, unless they have signed out meanwhile. An answer to an earlier
 * reading names it: it doesn't undo what has come since.
 */
export function beginOwnUserUpdate(): (
  change: (user: AuthUser) => AuthUser,
  reading?: number,
) => void {
  if (!myId()) throw new AppError('signedOut', 'session.expired');
  const isHere = whileSignedIn();
  return (change, reading = ++latest) => {
    const { auth } = sessionStore.get();
    if (!auth || !isHere() || reading < stored) return;
    stored = reading;
    setAuth({ ...auth, user: change(auth.user) });
  };
}

/** Reads the signed-in user's record again. */
export async function readOwnUser(): Promise<AuthUser> {
  const changeOwnUser = beginOwnUserUpdate();
  const reading = ++latest;
  const user = await getAuthMe();
  changeOwnUser((current) => mergeAuthUser(current, { ...user }), reading);
  return user;
}
