import type { GoogleSignIn } from './googleSignIn.types';

const unavailable = () =>
  Promise.reject(
    Object.assign(new Error('Google sign-in needs an Android phone'), {
      code: 'PLAY_SERVICES_NOT_AVAILABLE',
    }),
  );

/** The phone's own account chooser has no counterpart in a browser. */
export const googleSignIn: GoogleSignIn = {
  configure: () => {},
  requireServices: unavailable,
  chooseAccount: unavailable,
  idTokenOfSignedIn: unavailable,
};
