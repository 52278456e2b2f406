import { apiError } from '@/foundation/api/apiError';
import { currentAuthRef } from './currentAuthRef';

/** The access token of the signed-in user; fails while nobody is signed in. */
export function accessToken(): string {
  const token = currentAuthRef.current?.accessToken;
  if (!token) throw apiError(401, 'failure.noSession');
  return token;
}
