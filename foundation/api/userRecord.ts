import type { AuthUser, AuthWallet } from '@/foundation/session/session.types';
import { asFilledText, asText, isPresent, isRecord, type UnknownRecord } from './records';

const DEEPEST = 8;

/** Finds the user record in an answer, however deep the server has wrapped it. */
export function unwrapAuthUserPayload(payload: unknown): UnknownRecord {
  if (!isRecord(payload)) return {};
  let reached = payload;
  for (let depth = 0; depth < DEEPEST && isRecord(reached.data); depth += 1) reached = reached.data;
  if (!isRecord(reached.user)) return reached;
  const { user, ...outer } = reached;
  return { ...(user as UnknownRecord), ...outer };
}

function firstNonEmptyVornaId(...values: unknown[]): string | null {
  for (const value of values) {
    const text = asFilledText(value);
    if (text) return text.trim();
  }
  return null;
}

function isWallet(value: unknown): value is AuthWallet {
  return (
    isRecord(value) &&
    typeof value.id === 'number' &&
    (value.chainType === 'evm' || value.chainType === 'solana') &&
    typeof value.walletAddress === 'string' &&
    typeof value.isPrimary === 'boolean'
  );
}

const firstPresent = (record: UnknownRecord, ...names: string[]): unknown =>
  names.map((name) => record[name]).find(isPresent);

const idOf = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? value : undefined;

const present = <K extends string, T>(name: K, value: T | undefined) =>
  (value === undefined ? {} : { [name]: value }) as { [key in K]?: T };

/** The one form of a user record. Members that the server left out stay out, so that they erase nothing. */
export function normalizeAuthUserFields(payload: UnknownRecord | null | undefined): AuthUser {
  const record = payload ?? {};
  const wallets = Array.isArray(record.wallets) ? record.wallets.filter(isWallet) : [];
  const evm =
    wallets.find((wallet) => wallet.chainType === 'evm' && wallet.isPrimary) ??
    wallets.find((wallet) => wallet.chainType === 'evm');
  const other = evm ? undefined : (wallets.find((wallet) => wallet.isPrimary) ?? wallets[0]);
  const count = record.modifyCount;
  return {
    ...present('id', idOf(firstPresent(record, 'id', 'imUserId', 'userID', 'userId'))),
    ...present('imUserId', idOf(firstPresent(record, 'imUserId', 'userID', 'userId'))),
    ...present('name', asText(firstPresent(record, 'name', 'nickname', 'nickName', 'displayName'))),
    ...present('email', asText(record.email)),
    walletAddress:
      evm?.walletAddress ??
      asText(firstPresent(record, 'walletAddress', 'wallet_address')) ??
      other?.walletAddress ??
      null,
    walletBindSource:
      evm?.bindSource ?? asText(record.walletBindSource) ?? other?.bindSource ?? null,
    web3authVerifier:
      evm?.web3authVerifier ?? asText(record.web3authVerifier) ?? other?.web3authVerifier ?? null,
    wallets,
    ...present('profileImage', asText(record.profileImage)),
    vornaId: firstNonEmptyVornaId(record.vornaId, record.vornaid, record.vorna_id),
    description: asText(record.description) ?? null,
    gender: asText(record.gender) ?? null,
    region: asText(record.region) ?? null,
    modifyCount: typeof count === 'number' ? count : null,
    nextModifyAvailableAt: asText(record.nextModifyAvailableAt) ?? null,
  };
}

/** Merges a server's answer, then the user's own changes, into the stored record. */
export function mergeAuthUser(
  current: AuthUser,
  server: UnknownRecord,
  patch: UnknownRecord = {},
): AuthUser {
  const vornaId = firstNonEmptyVornaId(
    patch.vornaId,
    server.vornaId,
    server.vornaid,
    server.vorna_id,
    current.vornaId,
  );
  return normalizeAuthUserFields({ ...current, ...server, ...patch, vornaId });
}
