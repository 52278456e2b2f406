import type { RedpacketDetailRecord, RedpacketClaim } from '@/foundation/api/redpackets';
import type { AuthData } from '@/foundation/session/session.types';

/** Brings ids into one form: services name people by account, chat id or wallet address. */
const normalizeUserIdForRedpacket = (id: string | number | null | undefined) =>
  String(id ?? '')
    .trim()
    .replaceAll('-', '')
    .toLowerCase()
    .replace(/^0x(?=[0-9a-f]{40}$)/, '');

export const redpacketIdentityMatches = (one: string, other: string): boolean =>
  normalizeUserIdForRedpacket(one) !== '' &&
  normalizeUserIdForRedpacket(one) === normalizeUserIdForRedpacket(other);

/** The ids of an account, its wallets included, and of the wallet that OKX uses. */
export function collectRedpacketIdentityIds(auth: AuthData | null, okxAddress = ''): string[] {
  if (!auth) return [];
  const { im, user } = auth;
  const wallets = [user.walletAddress, ...user.wallets.map(({ walletAddress }) => walletAddress)];
  return [
    ...new Set(
      [im.userId, user.imUserId, user.id, ...wallets, okxAddress]
        .map(normalizeUserIdForRedpacket)
        .filter(Boolean),
    ),
  ];
}

export const matchesRedpacketIdentity = (ids: readonly string[], id: string): boolean =>
  ids.some((own) => redpacketIdentityMatches(own, id));

export const findClaimForUser = (
  packet: Pick<RedpacketDetailRecord, 'claims'> | undefined,
  ids: readonly string[],
): RedpacketClaim | undefined =>
  packet?.claims.find(({ userId }) => matchesRedpacketIdentity(ids, userId));

export type RedpacketViewerRole = 'sender' | 'recipient' | 'other';

/** The user's role for this red packet; in a group the sender may take a share, too. */
export function resolveRedpacketViewerRole(
  {
    type,
    chatType,
    creatorId,
    targetUserId,
  }: Pick<RedpacketDetailRecord, 'type' | 'chatType' | 'creatorId' | 'targetUserId'>,
  ids: readonly string[],
): RedpacketViewerRole {
  const isMine = matchesRedpacketIdentity(ids, creatorId);
  if (type === 'exclusive') {
    return isMine ? 'sender' : matchesRedpacketIdentity(ids, targetUserId) ? 'recipient' : 'other';
  }
  return isMine && chatType !== 'group' ? 'sender' : 'recipient';
}
