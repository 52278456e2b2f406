import type { Phrase } from '@/foundation/i18n/texts';
import type { AuthUser, ImCredentials } from '@/foundation/session/session.types';
import { apiError, ApiError } from './apiError';
import { hasPassed, readUser } from './authMe';
import { appJsonHeaders, mergeUserCenterHeaders } from './headers';
import {
  asFilledText,
  asIdText,
  asNumber,
  asRecord,
  asText,
  isPresent,
  type UnknownRecord,
} from './records';
import {
  failingCode,
  failureOf,
  formatNetworkRequestError,
  payloadOf,
  postUserCenterJson,
  refuseUserCentre,
  resultOf,
  sendJson,
  sendText,
  type Answer,
} from './transport';
import { normalizeAuthUserFields, unwrapAuthUserPayload } from './userRecord';

export type ChainType = 'evm' | 'solana';

/** A sign-in's answer. */
export interface LoginResponse {
  accessToken: string;
  user: UnknownRecord;
  isNewUser: boolean;
}

export interface SignedWallet {
  walletAddress: string;
  signature: string;
  message: string;
  bindSource?: string;
  chainType?: ChainType;
}

export interface UserSearchResult {
  imUserId: string;
  name: string;
  vornaId: string | null;
  profileImage: string | null;
  description: string | null;
}

function readLogin(body: UnknownRecord): LoginResponse {
  const accessToken = asFilledText(body.access_token);
  if (!accessToken) throw apiError(-1, 'failure.loginIncomplete');
  return { accessToken, user: asRecord(body.user), isNewUser: body.isNewUser === true };
}

// ---- signing in ----

export async function googleLogin(idToken: string): Promise<LoginResponse> {
  return readLogin(await postUserCenterJson('/user-api/auth/google/login', { idToken }));
}

export async function appleLogin(request: object): Promise<LoginResponse> {
  return readLogin(await postUserCenterJson('/user-api/auth/apple/login', request));
}

/** Gives the text that the wallet has to sign. */
export async function walletRequestNonce(
  walletAddress: string,
  purpose: 'login' | 'bind' = 'login',
  token?: string,
  chainType: ChainType = 'evm',
): Promise<string> {
  const request = { walletAddress, chainType, purpose };
  const { message } = await postUserCenterJson('/user-api/auth/wallet/nonce', request, token);
  const text = asFilledText(message);
  if (!text) throw apiError(-1, 'failure.noTextToSign');
  return text;
}

export async function walletVerifyLogin(signed: SignedWallet): Promise<LoginResponse> {
  const request = { chainType: 'evm', ...signed };
  return readLogin(await postUserCenterJson('/user-api/auth/wallet/verify', request));
}

// ---- wallets of the account ----

async function writeWallet(method: 'POST' | 'PATCH', path: string, token: string, body: object) {
  return sendText(path, { method, body, headers: mergeUserCenterHeaders(path, token) });
}

export async function bindWalletAddress(
  token: string,
  signed: SignedWallet,
): Promise<UnknownRecord> {
  const request = { chainType: 'evm', ...signed };
  const answer = await writeWallet('POST', '/user-api/auth/wallet/bind', token, request);
  return answer.isOk ? answer.body : refuseUserCentre(answer, token);
}

export async function switchPrimaryWallet(
  token: string,
  request: { walletAddress: string; chainType?: ChainType },
): Promise<{ success: true; wallet: UnknownRecord }> {
  const body = { chainType: 'evm', ...request };
  const answer = await writeWallet('PATCH', '/user-api/auth/wallet/primary', token, body);
  if (!answer.isOk) return refuseUserCentre(answer, token);
  const failed = (code: number) =>
    failureOf(code, {}, 'failure.primaryWallet', asText(answer.body.message));
  const code = failingCode(answer);
  if (code !== undefined) throw failed(code);
  const payload = payloadOf(answer);
  const wallet = asRecord(payload.wallet);
  if (payload.success !== true || !asFilledText(wallet.walletAddress)) {
    throw failed(answer.status);
  }
  return { success: true, wallet };
}

export async function requestGenerateWallet(token: string): Promise<{ walletAddress: string }> {
  const request = { chainType: 'evm' };
  const { status, isOk, body } = await writeWallet(
    'POST',
    '/user-api/wallet/generate',
    token,
    request,
  );
  if (!isOk) {
    throw new ApiError(status, asText(body.message) ?? asText(body.error) ?? `HTTP ${status}`);
  }
  const address = asText(asRecord(body.data).walletAddress) || asText(body.walletAddress) || '';
  if (!address.trim()) throw apiError(status, 'failure.noWalletAddress');
  return { walletAddress: address.trim() };
}

// ---- people ----

export async function getImUserSig(token: string): Promise<ImCredentials> {
  const answer = await sendJson('/api/im/usersig', { headers: appJsonHeaders(token) });
  resultOf(answer, 'failure.imCredentials');
  const { sdkAppId, userId, userSig } = asRecord(answer.body.data);
  const credentials = {
    sdkAppId: Number(sdkAppId),
    userId: asIdText(userId),
    userSig: asIdText(userSig),
  };
  if (!credentials.sdkAppId || !credentials.userId || !credentials.userSig) {
    throw apiError(-1, 'failure.imCredentialsIncomplete');
  }
  return credentials;
}

function withHyphens(id: string): string {
  return /^[0-9a-f]{32}$/i.test(id)
    ? id.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5')
    : id;
}

export async function getUserProfileById(userId: string, token?: string): Promise<AuthUser> {
  const id = userId.trim();
  let failure = apiError(500, 'failure.userProfile');
  for (const form of new Set([id, withHyphens(id)].filter(Boolean))) {
    for (const base of ['/api/auth/user/', '/user-api/auth/user/']) {
      const path = base + encodeURIComponent(form);
      const answer = await sendJson(path, { headers: mergeUserCenterHeaders(path, token) });
      if (hasPassed(answer)) return readUser(answer);
      const { status, body } = answer;
      failure = failureOf(status, body, (t) => t('failure.userProfileStatus', { status }));
      if (status !== 404) break;
    }
  }
  throw failure;
}

export async function searchUserByKeyword(
  keyword: string,
  token?: string,
): Promise<UserSearchResult | undefined> {
  const wanted = keyword.trim();
  if (!wanted) return undefined;
  const path = `/user-api/auth/search?keyword=${encodeURIComponent(wanted)}`;
  const answer = await sendJson(path, { headers: mergeUserCenterHeaders(path, token) });
  const { found, user: sent } = payloadOf(answer);
  if (!answer.isOk || !found || !sent) return undefined;
  const user = asRecord(sent);
  const imUserId = [user.imUserId, user.userID, user.userId, user.id].map(asIdText).find(Boolean);
  if (!imUserId) return undefined;
  const vornaId = asFilledText(user.vornaId) ?? null;
  return {
    imUserId,
    name: asFilledText(user.name) ?? vornaId ?? imUserId,
    vornaId,
    profileImage: asFilledText(user.profileImage) ?? null,
    description: asText(user.description) ?? null,
  };
}

// ---- the public id ----

const vornaIdPaths = (vornaId: string) =>
  ['/api/user/vorna-id/check', '/user-api/auth/vorna-id/check'].map(
    (path) => `${path}?vornaId=${encodeURIComponent(vornaId)}`,
  );

export async function checkVornaIdAvailability(vornaId: string, token?: string) {
  let failure: ApiError | undefined;
  for (const path of vornaIdPaths(vornaId)) {
    const answer = await sendJson(path, { headers: mergeUserCenterHeaders(path, token) });
    if (answer.isOk) {
      const { available, reason } = payloadOf(answer);
      return { available: available === true, reason: asText(reason) };
    }
    const { status, body } = answer;
    const said = body.message === undefined ? asText(body.error) : undefined;
    failure = failureOf(status, body, (t) => t('failure.checkVornaId', { status }), said);
    if (status !== 404) break;
  }
  throw failure;
}

declare global {
  /** The last public id that was looked up, for the dialog that explains a message to nobody. */
  var __vornaImResolveDebug:
    | {
        vornaId: string;
        pathUsed: string;
        chosenField: string | null;
        chosenValue: string | null;
        candidates: { field: string; value: string }[];
      }
    | undefined;
}

/** Every id in an answer about one person, the likeliest first. */
function idsIn(answer: Answer) {
  // An error may name an id of its own; it is nobody to write to.
  if (!answer.isOk || failingCode(answer) !== undefined) return [];
  const data = payloadOf(answer);
  const nested = asRecord(data.user ?? data.target);
  return Object.entries({ data, nested })
    .flatMap(([where, record]) =>
      ['imUserId', 'userID', 'userId', 'id'].map((name) => ({
        field: `${where}.${name}`,
        value: asIdText(record[name]),
      })),
    )
    .filter(({ value }) => value !== '');
}

/** The chat id behind a public id; "" when nobody has it. Never fails. */
export async function resolveImUserIdByVornaId(vornaId: string, token?: string): Promise<string> {
  globalThis.__vornaImResolveDebug = undefined;
  for (const path of vornaIdPaths(vornaId)) {
    try {
      const answer = await sendJson(path, { headers: mergeUserCenterHeaders(path, token) });
      const candidates = idsIn(answer);
      const chosen = candidates[0];
      globalThis.__vornaImResolveDebug = {
        vornaId,
        pathUsed: path,
        chosenField: chosen?.field ?? null,
        chosenValue: chosen?.value ?? null,
        candidates,
      };
      if (chosen) return chosen.value;
    } catch (error) {
      console.warn('[api] public id not resolved at', path, error);
    }
  }
  return '';
}

export async function updateVornaId(token: string, vornaId: string) {
  const headers = appJsonHeaders(token);
  const answer = await sendJson('/api/user/vorna-id', {
    method: 'PATCH',
    headers,
    body: { vornaId },
  });
  resultOf(answer, 'failure.updateVornaId');
  const data = payloadOf(answer);
  const user = asRecord(data.user);
  const sent = [data.vornaId, data.userCode, user.vornaId, user.userCode].find(isPresent);
  const newId = asIdText(sent ?? vornaId);
  if (!newId) throw apiError(500, 'failure.updateVornaIdIncomplete');
  return {
    vornaId: newId,
    modifyCount: asNumber(data.modifyCount) ?? null,
    nextModifyAvailableAt: asText(data.nextModifyAvailableAt) ?? null,
  };
}

// ---- the own account ----

export async function updateUserProfile(token: string, patch: object): Promise<AuthUser> {
  const headers = appJsonHeaders(token);
  const answer = await sendJson('/api/user/profile', { method: 'PUT', headers, body: patch });
  return normalizeAuthUserFields(unwrapAuthUserPayload(resultOf(answer, 'failure.updateProfile')));
}

const DELETE_FAILURES: Partial<Record<number, Phrase>> = {
  401: 'failure.signedOut',
  503: 'failure.deleteAccountUnavailable',
};

export async function deleteAccount(token: string): Promise<void> {
  const path = '/api/user/account/delete';
  const headers = appJsonHeaders(token);
  const answer = await sendJson(path, { method: 'POST', headers, body: { confirm: true } }).catch(
    (error: unknown) => {
      throw error instanceof ApiError ? error : formatNetworkRequestError(path, error);
    },
  );
  resultOf(answer, DELETE_FAILURES[answer.status] ?? 'failure.deleteAccount');
  if (payloadOf(answer).deleted === true) return;
  throw failureOf(-1, answer.body, 'failure.deleteAccountUnconfirmed');
}
