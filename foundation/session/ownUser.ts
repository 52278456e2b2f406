import { getAuthMe } from '@/foundation/api/authMe';
import { mergeAuthUser } from '@/foundation/api/userRecord';
import { AppError } from '@/foundation/errors/appError';
import { myId, whileSignedIn } from './perAccount';
import type { AuthUser } from './session.types';
import { sessionStore, setAuth } from './sessionStore';

let changes = 0;
let readings = 0;
/** The reading whose answer was stored last. */
let stored = 0;

type ChangeOwnUser = (change: (user: AuthUser) => AuthUser) => void;

function whileHere(): ChangeOwnUser {
  if (!myId()) throw new AppError('signedOut', 'session.expired');
  const isHere = whileSignedIn();
  return (change) => {
    const { auth } = sessionStore.get();
    if (auth && isHere()) setAuth({ ...auth, user: change(auth.user) });
  };
}

/** Returns a function that changes the stored user, unless they have signed out meanwhile. */
export function beginOwnUserUpdate(): ChangeOwnUser {
  const changeOwnUser = whileHere();
  return (change) => {
    changes += 1;
    changeOwnUser(change);
  };
}

/** Reads the signed-in user's record again. */
export async function readOwnUser(): Promise<AuthUser> {
  const changeOwnUser = whileHere();
  const [known, reading] = [changes, ++readings];
  const user = await getAuthMe();
  // The answer may lack what has been changed meanwhile, and a change what the answer says of other things.
  if (known !== changes) return readOwnUser();
  if (reading > stored) {
    stored = reading;
    changeOwnUser((current) => mergeAuthUser(current, { ...user }));
  }
  return user;
}
