import type {
  RedpacketDetailRecord,
  RedpacketClaim,
  RedpacketType,
} from '@/foundation/api/redpackets';
import type { PlainTextKey, Translate } from '@/foundation/i18n/texts';
import { resolveBestLuckClaim, formatRedpacketAmount, shareOf } from '@/redpacket/rules/amounts';
import {
  matchesRedpacketIdentity,
  resolveRedpacketViewerRole,
} from '@/redpacket/rules/redpacketIdentity';

const TYPE_TEXTS: Record<RedpacketType, PlainTextKey> = {
  lucky: 'assets.redpacket.typeLuckyPacket',
  average: 'assets.redpacket.typeAverage',
  exclusive: 'assets.redpacket.typeExclusive',
};

/** Between two people nothing is split. */
export const typeTextOf = ({ type, chatType }: Pick<RedpacketDetailRecord, 'type' | 'chatType'>) =>
  chatType === 'c2c' ? 'assets.redpacket.typePlain' : TYPE_TEXTS[type];

/** It can't be opened any more; the rest was refunded, or is about to be. */
export const isExpiredOrRefunded = ({ status }: Pick<RedpacketDetailRecord, 'status'>): boolean =>
  status === 'expired' || status === 'refunded';

/** An exclusive red packet for another person has no details to show until it is opened. */
export const canViewExclusiveClaimDetail = (
  packet: RedpacketDetailRecord,
  ids: readonly string[],
): boolean =>
  packet.type !== 'exclusive' ||
  resolveRedpacketViewerRole(packet, ids) !== 'other' ||
  !isExpiredOrRefunded(packet) ||
  packet.claimedCount > 0;

/** The amount of an exclusive red packet for another person is hidden until they have opened it. */
export const shouldHideExclusiveClaimAmount = (
  packet: RedpacketDetailRecord,
  ids: readonly string[],
): boolean =>
  packet.type === 'exclusive' &&
  resolveRedpacketViewerRole(packet, ids) === 'other' &&
  packet.claimedCount === 0;

/** The shares in a list: the highest first, those still being paid out last. */
export function listedClaims({ type, claims }: RedpacketDetailRecord): RedpacketClaim[] {
  const paid = claims.filter(({ status }) => status === 'success');
  if (type === 'lucky') paid.sort((one, other) => Number(other.amount) - Number(one.amount));
  return [...paid, ...claims.filter(({ status }) => status === 'pending')];
}

const timesOf = ({ claims }: RedpacketDetailRecord) =>
  claims
    .filter(({ status }) => status === 'success')
    .map(({ claimedAt }) => Date.parse(claimedAt))
    .filter((time) => !Number.isNaN(time));

/** How fast a whole group was, or when the one it was for has opened it. */
function resolveRedpacketCompletedMetaLabel(
  packet: RedpacketDetailRecord,
  t: Translate,
  clock: (time: number) => string,
) {
  const times = timesOf(packet);
  if (packet.status !== 'completed' || !packet.chatType || !times.length) return undefined;
  if (packet.chatType === 'c2c' || packet.type === 'exclusive') {
    return t('assets.redpacket.claimedAtTime', { time: clock(Math.min(...times)) });
  }
  const took = Math.max(...times) - (Date.parse(packet.createdAt) || Math.min(...times));
  if (took < 0) return undefined;
  const count = packet.count || times.length;
  const seconds = Math.max(1, Math.round(took / 1000));
  if (seconds < 60) return t('assets.redpacket.grabbedInSeconds', { count, seconds });
  const minutes = Math.max(1, Math.round(seconds / 60));
  return t('assets.redpacket.grabbedInMinutes', { count, minutes });
}

/** How many have taken theirs, how many still wait for it, and how fast it went. */
export function progressLine(
  packet: RedpacketDetailRecord,
  t: Translate,
  clock: (time: number) => string,
): string {
  // The red packet was never sent.
  if (packet.status === 'failed') return '';
  const countOf = (wanted: string) =>
    packet.claims.filter(({ status }) => status === wanted).length;
  const taken = `${countOf('success')}/${packet.count}`;
  const arriving = countOf('pending');
  const facts = [
    packet.chatType !== 'c2c' && t('assets.redpacket.detailClaimedCount', { count: taken }),
    arriving > 0 && t('assets.redpacket.detailPendingCount', { count: arriving }),
    resolveRedpacketCompletedMetaLabel(packet, t, clock),
  ];
  return facts.filter(Boolean).join(' · ');
}

/** Of an equal split; with two digits, unless nothing would be left of it. */
function resolveRedpacketPerAmount(packet: RedpacketDetailRecord): string {
  const { perAmount, totalAmount, count } = packet;
  const share = perAmount || shareOf(totalAmount, count);
  return perAmount || !(Number(share) >= 0.01)
    ? formatRedpacketAmount(share)
    : Number(share).toFixed(2);
}

/** Lines for the sender only: how the amount was split, and how much was refunded. */
export function giverLines(
  packet: RedpacketDetailRecord,
  ids: readonly string[],
  t: Translate,
): string[] {
  if (!matchesRedpacketIdentity(ids, packet.creatorId)) return [];
  const { type, count, symbol, refundAmount } = packet;
  const best = resolveBestLuckClaim(packet);
  const each = resolveRedpacketPerAmount(packet);
  const lines = [
    type === 'average' && count > 1
      ? t('assets.redpacket.detailAverageFormat', { perAmount: `${each} ${symbol}`, count })
      : best &&
        t('assets.redpacket.cardSenderLuckyCompleted', { name: best.nickname || best.userId }),
    isExpiredOrRefunded(packet) &&
      Number(refundAmount) > 0 &&
      t('assets.redpacket.detailRefund', { amount: formatRedpacketAmount(refundAmount), symbol }),
  ];
  return lines.flatMap((line) => line || []);
}
