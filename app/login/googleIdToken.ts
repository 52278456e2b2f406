import { AppError } from '@/foundation/errors/appError';
import { googleSignIn } from '@/platform/google/googleSignIn';
import { GOOGLE_STATUS } from './loginErrors';

/** Lets the user choose a Google account, and returns the token that the server checks. */
export async function resolveGoogleIdTokenFromSignIn(): Promise<string> {
  const result = await googleSignIn.chooseAccount();
  if (result.type === 'cancelled') {
    throw Object.assign(new Error('SIGN_IN_CANCELLED'), { code: GOOGLE_STATUS.cancelled });
  }
  const token = result.idToken?.trim() || (await tokenOfSignedIn());
  if (token) return token;
  console.warn('[Login] Google signIn success but idToken missing');
  throw new AppError('google-no-id-token');
}

async function tokenOfSignedIn(): Promise<string> {
  try {
    return (await googleSignIn.idTokenOfSignedIn())?.trim() ?? '';
  } catch (error) {
    console.warn('[Login] Google getTokens failed:', error);
    return '';
  }
}
