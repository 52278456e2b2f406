import type { AuthUser } from '@/foundation/session/session.types';
import type { ApiError } from './apiError';
import { mergeUserCenterHeaders } from './headers';
import { refusalOf, refuseUserCentre, sendJson, type Answer } from './transport';
import { normalizeAuthUserFields, unwrapAuthUserPayload } from './userRecord';

export const hasPassed = ({ isOk, body }: Answer) =>
  isOk && (body.code === undefined || body.code === 0);
export const readUser = ({ body }: Answer) =>
  normalizeAuthUserFields(unwrapAuthUserPayload(body.data ?? body));

/** The signed-in user. A refusal may end the session. */
export async function getAuthMe(token: string): Promise<AuthUser> {
  let failure: ApiError | undefined;
  for (const path of ['/user-api/auth/me', '/api/auth/me']) {
    const answer = await sendJson(path, { headers: mergeUserCenterHeaders(path, token) });
    if (hasPassed(answer)) return readUser(answer);
    if (answer.status !== 404) return refuseUserCentre(answer, token);
    failure = refusalOf(answer);
  }
  throw failure;
}
