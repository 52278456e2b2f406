/*
 * Hands sign-in to Google's library and narrows its answers to the app's own types. A result other
 * than success counts as cancelled, while failures pass through to the caller as they are.
 */
import { GoogleSignin } from '@react-native-google-signin/google-signin';
import type { GoogleSignIn } from './googleSignIn.types';

export const googleSignIn: GoogleSignIn = {
  configure: (webClientId) => GoogleSignin.configure({ webClientId, offlineAccess: false }),
  requireServices: async () =>
    void (await GoogleSignin.hasPlayServices({ showPlayServicesUpdateDialog: true })),
  async chooseAccount() {
    const result = await GoogleSignin.signIn();
    return result.type === 'success'
      ? { type: 'success', idToken: result.data.idToken }
      : { type: 'cancelled' };
  },
  idTokenOfSignedIn: async () => (await GoogleSignin.getTokens()).idToken,
};
