import * as z from 'zod/mini';
import {
  anyRecord,
  filledText,
  flag,
  id,
  made,
  maybeText,
  named,
  text,
} from '@/foundation/schemas/schemas';
import { apiError, ApiError } from './apiError';
import { authUser } from './authMe';
import { api, firstThere } from './client';
import { asIdText, asNumber, asRecord, asText, isPresent, type UnknownRecord } from './records';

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

// ---- signing in ----

/** Whoever shows the failure of a sign-in has words for each way in. */
const SIGN_IN = { failed: null, token: null, namesAddress: true } as const;

const login = made(
  z.object({ access_token: filledText, user: anyRecord, isNewUser: flag }),
  ({ access_token: accessToken, ...rest }): LoginResponse => ({ accessToken, ...rest }),
);
const signIn = (path: string, sent: object) =>
  api.post(path, sent, { ...SIGN_IN, read: login, incomplete: 'failure.loginIncomplete' });

export const googleLogin = (idToken: string) => signIn('/user-api/auth/google/login', { idToken });
export const appleLogin = (request: object) => signIn('/user-api/auth/apple/login', request);
export const walletVerifyLogin = (signed: SignedWallet) =>
  signIn('/user-api/auth/wallet/verify', { chainType: 'evm', ...signed });

/** Gives the text that the wallet has to sign: for nobody yet to sign in, for the account to bind it. */
export const walletRequestNonce = (
  walletAddress: string,
  purpose: 'login' | 'bind' = 'login',
  chainType: ChainType = 'evm',
): Promise<string> =>
  api.post(
    '/user-api/auth/wallet/nonce',
    { walletAddress, chainType, purpose },
    {
      ...SIGN_IN,
      ...(purpose === 'bind' && { token: undefined }),
      read: made(z.object({ message: filledText }), ({ message }) => message),
      incomplete: 'failure.noTextToSign',
    },
  );

// ---- wallets of the account ----

export const bindWalletAddress = (signed: SignedWallet) =>
  api.post('/user-api/auth/wallet/bind', { chainType: 'evm', ...signed }, { failed: null });

export const switchPrimaryWallet = (request: { walletAddress: string; chainType?: ChainType }) =>
  api.patch(
    '/user-api/auth/wallet/primary',
    { chainType: 'evm', ...request },
    {
      read: z.object({
        success: z.literal(true),
        wallet: z.looseObject({ walletAddress: filledText }),
      }),
      failed: 'failure.primaryWallet',
    },
  );

export const requestGenerateWallet = () =>
  api.post(
    '/user-api/wallet/generate',
    { chainType: 'evm' },
    { read: z.object({ walletAddress: id }), failed: 'failure.noWalletAddress' },
  );

// ---- people ----

const credentials = z.object({
  sdkAppId: z.coerce.number().check(z.positive()),
  userId: id,
  userSig: id,
});

/** For a session that is just being opened, and so has to name its token. */
export const getImUserSig = (token: string) =>
  api.get('/api/im/usersig', {
    token,
    read: credentials,
    failed: 'failure.imCredentials',
    incomplete: 'failure.imCredentialsIncomplete',
  });

function withHyphens(userId: string): string {
  return /^[0-9a-f]{32}$/i.test(userId)
    ? userId.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5')
    : userId;
}

export async function getUserProfileById(userId: string) {
  const given = userId.trim();
  let failure: unknown = apiError(500, 'failure.userProfile');
  for (const form of new Set([given, withHyphens(given)].filter(Boolean))) {
    const places = ['/api/auth/user/', '/user-api/auth/user/'].map(
      (base) => base + encodeURIComponent(form),
    );
    try {
      return await firstThere(places, (path) =>
        api.get(path, { read: authUser, failed: 'failure.userProfile', tellsStatus: true }),
      );
    } catch (error) {
      if (!(error instanceof ApiError) || error.reason === 'timeout') throw error;
      failure = error;
    }
  }
  throw failure;
}

const foundUser = named(
  { imUserId: ['userID', 'userId', 'id'] },
  z.object({
    imUserId: id,
    name: text,
    vornaId: maybeText,
    profileImage: maybeText,
    description: maybeText,
  }),
);
export type UserSearchResult = z.infer<typeof foundUser>;

const found = made(
  z.object({ found: flag, user: z.catch(z.nullable(foundUser), null) }),
  ({ found, user }) => (found ? user : null),
);

/** By public id, e-mail address or account number; undefined for nobody. */
export async function searchUserByKeyword(keyword: string): Promise<UserSearchResult | undefined> {
  const query = { keyword: keyword.trim() };
  if (!query.keyword) return undefined;
  const call = { query, read: found, failed: 'contacts.searchFailed' } as const;
  const user = await api.get('/user-api/auth/search', call).catch((error: unknown) => {
    // A word that can't be searched for finds nobody.
    if (error instanceof ApiError && /^(refused|notFound)$/.test(error.reason)) return null;
    throw error;
  });
  return user ? { ...user, name: user.name.trim() || (user.vornaId ?? user.imUserId) } : undefined;
}

// ---- the public id ----

const VORNA_ID_CHECKS = ['/api/user/vorna-id/check', '/user-api/auth/vorna-id/check'];
const availability = z.object({
  available: flag,
  reason: z.catch(z.optional(z.string()), undefined),
});

export const checkVornaIdAvailability = (vornaId: string) =>
  firstThere(VORNA_ID_CHECKS, (path) =>
    api.get(path, {
      query: { vornaId },
      read: availability,
      failed: 'failure.checkVornaId',
      tellsStatus: true,
    }),
  );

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
const idsOfPerson = made(anyRecord, (data) =>
  Object.entries({ data, nested: asRecord(data.user ?? data.target) })
    .flatMap(([where, record]) =>
      ['imUserId', 'userID', 'userId', 'id'].map((name) => ({
        field: `${where}.${name}`,
        value: asIdText(record[name]),
      })),
    )
    .filter(({ value }) => value !== ''),
);

/** The chat id behind a public id; "" when nobody has it. Never fails. */
export async function resolveImUserIdByVornaId(vornaId: string): Promise<string> {
  globalThis.__vornaImResolveDebug = undefined;
  for (const path of VORNA_ID_CHECKS) {
    try {
      const call = {
        query: { vornaId },
        read: idsOfPerson,
        failed: 'failure.checkVornaId',
      } as const;
      const candidates = await api.get(path, call);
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

export async function updateVornaId(vornaId: string) {
  const read = made(anyRecord, (data) => {
    const user = asRecord(data.user);
    const sent = [data.vornaId, data.userCode, user.vornaId, user.userCode].find(isPresent);
    return {
      vornaId: asIdText(sent ?? vornaId),
      modifyCount: asNumber(data.modifyCount) ?? null,
      nextModifyAvailableAt: asText(data.nextModifyAvailableAt) ?? null,
    };
  });
  const call = { read, failed: 'failure.updateVornaId' } as const;
  const changed = await api.patch('/api/user/vorna-id', { vornaId }, call);
  if (!changed.vornaId) throw apiError(500, 'failure.updateVornaIdIncomplete');
  return changed;
}

// ---- the own account ----

export const updateUserProfile = (patch: object) =>
  api.put('/api/user/profile', patch, { read: authUser, failed: 'failure.updateProfile' });

export const deleteAccount = () =>
  api.post(
    '/api/user/account/delete',
    { confirm: true },
    {
      read: z.object({ deleted: z.literal(true) }),
      failed: 'failure.deleteAccount',
      failedBy: { 401: 'failure.signedOut', 503: 'failure.deleteAccountUnavailable' },
      incomplete: 'failure.deleteAccountUnconfirmed',
      namesAddress: true,
    },
  );
