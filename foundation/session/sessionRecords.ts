import { serialQueue } from '@/foundation/flow/serialQueue';
import {
  asRecord,
  asFilledText,
  asIdText,
  asNumber,
  asText,
  type UnknownRecord,
} from '@/foundation/api/records';
import { normalizeAuthUserFields } from '@/foundation/api/userRecord';
import { keyValue } from '@/platform/storage/keyValue';
import { secureStore } from '@/platform/storage/secureStore';
import { LOGIN_METHODS, type AuthData } from './session.types';

const SESSION = 'auth_data';
const SECRETS = 'vorna_session_secrets_v1';
const walletKey = (scope: string) => `vorna_selected_evm_wallet:${scope}`;

/**
 * One session lies in two stores: its secrets are encrypted, the rest is not. Both are written in one
 * row, so that a slow write never lands after the removal that follows it.
 */
const enqueue = serialQueue();

interface Secrets {
  /** Whose secrets they are: a record must never meet another user's token. */
  userId: string;
  accessToken: string;
  userSig: string;
}

const parse = (text: string | null): UnknownRecord => asRecord(text ? JSON.parse(text) : null);

function readSecrets(record: UnknownRecord): Secrets | undefined {
  const secrets = {
    userId: asIdText(record.userId),
    accessToken: asText(record.accessToken) ?? '',
    userSig: asFilledText(record.userSig) ?? '',
  };
  return secrets.userId && secrets.userSig ? secrets : undefined;
}

async function write(session: AuthData): Promise<void> {
  const { accessToken, im, isNewUser: _onlyForThisSignIn, ...rest } = session;
  const { userSig, ...knownIm } = im;
  // Secrets first: what is in the plain store may then count on them.
  await secureStore.setItem(SECRETS, JSON.stringify({ userId: im.userId, accessToken, userSig }));
  await keyValue.setItem(SESSION, JSON.stringify({ ...rest, im: knownIm }));
}

const report = (error: unknown) => console.warn('[AuthContext] session not stored', error);

export const saveSession = (session: AuthData) => void enqueue(() => write(session)).catch(report);

export const removeSession = () =>
  void enqueue(async () => {
    // Each is tried: a store that refuses must not save the secrets in the other one.
    await keyValue.removeItem(SESSION).catch(report);
    await secureStore.removeItem(SECRETS).catch(report);
  });

/** The stored session, or none where one of its three credentials is missing. */
export function loadSession(): Promise<AuthData | null> {
  return enqueue(async () => {
    const record = parse(await keyValue.getItem(SESSION));
    const im = asRecord(record.im);
    const userId = asIdText(im.userId);
    const sdkAppId = asNumber(im.sdkAppId) ?? 0;
    // Records of earlier versions hold the secrets themselves.
    const earlier = readSecrets({ userId, accessToken: record.accessToken, userSig: im.userSig });
    const secrets = earlier ?? readSecrets(parse(await secureStore.getItem(SECRETS)));
    if (!sdkAppId || !userId || secrets?.userId !== userId) return null;
    const session: AuthData = {
      user: normalizeAuthUserFields(asRecord(record.user)),
      im: { sdkAppId, userId, userSig: secrets.userSig },
      accessToken: secrets.accessToken,
      loginMethod: LOGIN_METHODS.find((method) => method === record.loginMethod) ?? 'email',
      selectedWalletAddress: asText(record.selectedWalletAddress) ?? null,
    };
    if (earlier) await write(session).catch(report);
    return session;
  });
}

export const saveWalletChoice = (scope: string, address: string) =>
  void enqueue(() => keyValue.setItem(walletKey(scope), address)).catch(report);

export const loadWalletChoice = (scope: string): Promise<string | null> =>
  enqueue(() => keyValue.getItem(walletKey(scope))).catch(() => null);
