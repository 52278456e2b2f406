import type { Redpacket, RedpacketClaim } from '@/foundation/api/redpackets';
import type { AuthData } from '@/foundation/session/session.types';

/** One spelling for each id: people are named by account, chat id or wallet, as each service likes. */
const plain = (id: string | number | null | undefined) =>
  String(id ?? '')
    .trim()
    .replaceAll('-', '')
    .toLowerCase()
    .replace(/^0x(?=[0-9a-f]{40}$)/, '');

export const isSamePerson = (one: string, other: string): boolean =>
  plain(one) !== '' && plain(one) === plain(other);

/** Every id under which I may stand in a red packet. */
export function idsOf(auth: AuthData | null): string[] {
  if (!auth) return [];
  const { im, user } = auth;
  const wallets = [user.walletAddress, ...user.wallets.map(({ walletAddress }) => walletAddress)];
  return [...new Set([im.userId, user.imUserId, user.id, ...wallets].map(plain).filter(Boolean))];
}

export const isAmong = (ids: readonly string[], id: string): boolean =>
  ids.some((own) => isSamePerson(own, id));

export const claimOf = (
  packet: Pick<Redpacket, 'claims'> | undefined,
  ids: readonly string[],
): RedpacketClaim | undefined => packet?.claims.find(({ userId }) => isAmong(ids, userId));

export type Role = 'sender' | 'recipient' | 'other';

/** What I am to this red packet; in a group its sender may take a share, too. */
export function roleIn(
  {
    type,
    chatType,
    creatorId,
    targetUserId,
  }: Pick<Redpacket, 'type' | 'chatType' | 'creatorId' | 'targetUserId'>,
  ids: readonly string[],
): Role {
  const isMine = isAmong(ids, creatorId);
  if (type === 'exclusive') {
    return isMine ? 'sender' : isAmong(ids, targetUserId) ? 'recipient' : 'other';
  }
  return isMine && chatType !== 'group' ? 'sender' : 'recipient';
}
