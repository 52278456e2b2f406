import * as z from 'zod/mini';
import type { UnknownRecord } from '@/foundation/api/records';
import { anyRecord, filledText, flag, id, transformed } from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';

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

/** No failure text here: the sign-in page has its own for each method. */
const SIGN_IN = { failed: null, token: null, namesAddress: true } as const;

const login = transformed(
  z.object({ access_token: filledText, user: anyRecord, isNewUser: flag }),
  ({ access_token: accessToken, ...rest }): LoginResponse => ({ accessToken, ...rest }),
);
const signIn = (path: string, sent: object) =>
  api.post(path, sent, { ...SIGN_IN, read: login, incomplete: 'failure.loginIncomplete' });

export const googleLogin = (idToken: string) => signIn('/user-api/auth/google/login', { idToken });
export const appleLogin = (request: object) => signIn('/user-api/auth/apple/login', request);
export const walletVerifyLogin = (signed: SignedWallet) =>
  signIn('/user-api/auth/wallet/verify', { chainType: 'evm', ...signed });

/** Requests the text that a wallet has to sign, to sign in or to be bound to the signed-in account. */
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
      read: transformed(z.object({ message: filledText }), ({ message }) => message),
      incomplete: 'failure.noTextToSign',
    },
  );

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
