import { ApiError } from '@/foundation/api/apiError';
import { currentAuthRef } from './currentAuthRef';

/** The token of whoever is signed in at this moment, for the readers of queries. */
export function accessToken(): string {
  const token = currentAuthRef.current?.accessToken;
  if (!token) throw new ApiError(401, '登录已过期，请重新登录');
  return token;
}
