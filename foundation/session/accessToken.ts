import { apiError } from '@/foundation/api/apiError';
import { currentAuthRef } from './currentAuthRef';

/** The token of whoever is signed in at this moment, for the readers of queries. */
export function accessToken(): string {
  const token = currentAuthRef.current?.accessToken;
  if (!token) throw apiError(401, 'failure.noSession');
  return token;
}
