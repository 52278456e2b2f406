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
import {
  accountRecord,
  deviceRecord,
  jsonRecord,
  secretRecord,
  anyText,
} from '@/foundation/storage/storedRecord';
import { LOGIN_METHODS, type AuthData } from './session.types';

const plain = deviceRecord(
  'auth_data',
  jsonRecord((stored) => stored),
);
const secrets = secretRecord('vorna_session_secrets_v1', jsonRecord(readSecrets));
const walletChoice = accountRecord('vorna_selected_evm_wallet', anyText);

/**
 * A session lies in two stores: its secrets are encrypted, the rest is not. One queue serves both, so that a slow write
 * never lands after the removal that follows it.
 */
const enqueue = serialQueue();

interface Secrets {
  /** The owner of the secrets: a record must never be combined with another user's token. */
  userId: string;
  accessToken: string;
  userSig: string;
}

function readSecrets(record: UnknownRecord): Secrets | undefined {
  const found = {
    userId: asIdText(record.userId),
    accessToken: asText(record.accessToken) ?? '',
    userSig: asFilledText(record.userSig) ?? '',
  };
  return found.userId && found.userSig ? found : undefined;
}

async function write(session: AuthData): Promise<void> {
  const { accessToken, im, isNewUser: _onlyForThisSignIn, ...rest } = session;
  const { userSig, ...knownIm } = im;
  // Secrets first: when the plain record exists, they do, too.
  await secrets.write({ userId: im.userId, accessToken, userSig });
  await plain.write({ ...rest, im: knownIm });
}

const report = (error: unknown) => console.warn('[AuthContext] session not stored', error);

export const saveSession = (session: AuthData) => void enqueue(() => write(session)).catch(report);

export const removeSession = () =>
  void enqueue(async () => {
    // Each is tried: if one store fails, the other one is emptied all the same.
    await plain.remove().catch(report);
    await secrets.remove().catch(report);
  });

/** The stored session, or none where one of its three credentials is missing. */
export function loadSession(): Promise<AuthData | null> {
  return enqueue(async () => {
    const record = (await plain.read()) ?? {};
    const im = asRecord(record.im);
    const userId = asIdText(im.userId);
    const sdkAppId = asNumber(im.sdkAppId) ?? 0;
    // Records of earlier versions hold the secrets themselves.
    const earlier = readSecrets({ userId, accessToken: record.accessToken, userSig: im.userSig });
    const own = earlier ?? (await secrets.read());
    if (!sdkAppId || !userId || own?.userId !== userId) return null;
    const session: AuthData = {
      user: normalizeAuthUserFields(asRecord(record.user)),
      im: { sdkAppId, userId, userSig: own.userSig },
      accessToken: own.accessToken,
      loginMethod: LOGIN_METHODS.find((method) => method === record.loginMethod) ?? 'email',
      selectedWalletAddress: asText(record.selectedWalletAddress) ?? null,
    };
    if (earlier) await write(session).catch(report);
    return session;
  });
}

export const saveWalletChoice = (scope: string, address: string) =>
  void walletChoice(scope).write(address).catch(report);

export const loadWalletChoice = (scope: string): Promise<string | undefined> =>
  walletChoice(scope).read();
