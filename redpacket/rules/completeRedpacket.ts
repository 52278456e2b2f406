import type { RedpacketClaim, RedpacketDetailRecord } from '@/foundation/api/redpackets';
import { fromUnits, toUnits } from '@/wallet/core/transfer/units';
import { FINEST, isAmount, shareOf } from './amounts';
import { redpacketIdentityMatches } from './redpacketIdentity';

/** What a chat and the card in it tell of a red packet. */
type RedpacketCardFacts = Partial<
  Pick<
    RedpacketDetailRecord,
    'chatType' | 'creatorId' | 'creatorNickname' | 'symbol' | 'targetUserId' | 'targetUserNickname'
  >
>;

/** An account's number, a wallet or an id of the chat service; a name has spaces or is short. */
const USER_ID = /^(\d+|[\w-]{12,})$/;

/** The only person who may open it. Some services send their name in place of the id. */
function resolveRedpacketTargetUserId(ids: readonly string[], nickname: string): string {
  const candidates = ids.filter((id) => id && !redpacketIdentityMatches(id, nickname));
  return candidates.find((id) => USER_ID.test(id)) ?? candidates[0] ?? '';
}

/** The amount of a share that the service lists without one. */
function resolveRedpacketClaimListAmount(
  { amount }: RedpacketClaim,
  { type, count, totalAmount }: RedpacketDetailRecord,
): string {
  if (amount || !totalAmount) return amount;
  if (count === 1) return totalAmount;
  return type === 'average' && count > 0 ? shareOf(totalAmount, count) : '';
}

/** What came back to the giver. It can be worked out only where all shares are listed. */
function resolveRedpacketRefundAmount(packet: RedpacketDetailRecord): string {
  const { status, refundAmount, totalAmount, count, claimedCount } = packet;
  const isEnded = status === 'expired' || status === 'refunded';
  if (!isEnded || Number(refundAmount) > 0 || claimedCount >= count) return refundAmount;
  const paid = packet.claims.filter((claim) => claim.status === 'success');
  const amounts = paid.map((claim) => resolveRedpacketClaimListAmount(claim, packet));
  if (paid.length < claimedCount || ![totalAmount, ...amounts].every(isAmount)) return refundAmount;
  const units = amounts.reduce(
    (left, amount) => left - toUnits(amount, FINEST),
    toUnits(totalAmount, FINEST),
  );
  return units > 0n ? fromUnits(units, FINEST) : refundAmount;
}

/** Takes what the service has left out from the card and its chat, or works it out. */
export function completeRedpacket(
  packet: RedpacketDetailRecord,
  known: RedpacketCardFacts = {},
): RedpacketDetailRecord {
  const { type, status, count, claimedCount, claims } = packet;
  const targetUserNickname = packet.targetUserNickname || known.targetUserNickname || '';
  const targetUserId = resolveRedpacketTargetUserId(
    [known.targetUserId ?? '', packet.targetUserId],
    targetUserNickname,
  );
  const isEmpty = status === 'funded' && count > 0 && claimedCount >= count;
  return {
    ...packet,
    status: isEmpty ? 'completed' : status,
    type: type === 'lucky' && targetUserId ? 'exclusive' : type,
    chatType: packet.chatType ?? known.chatType ?? null,
    creatorId: packet.creatorId || (known.creatorId ?? ''),
    creatorNickname: packet.creatorNickname || (known.creatorNickname ?? ''),
    symbol: packet.symbol || (known.symbol ?? ''),
    targetUserId,
    targetUserNickname,
    refundAmount: resolveRedpacketRefundAmount(packet),
    claims: claims.map((claim) => ({
      ...claim,
      amount: resolveRedpacketClaimListAmount(claim, packet),
    })),
  };
}
