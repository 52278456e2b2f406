import type { RedpacketDetailRecord, RedpacketClaim } from '@/foundation/api/redpackets';
import { fromUnits, toUnits } from '@/wallet/core/transfer/units';

const PLACES = 6;

/** Shortens an amount by cutting, never by rounding up; a small amount never reads as zero. */
export function formatRedpacketAmount(amount: string): string {
  const match = /^(\d+)(?:\.(\d+))?$/.exec(amount.trim());
  if (!match) return amount.trim() || '—';
  const [, whole = '0', fraction = ''] = match;
  const zeros = /^0*/.exec(fraction)?.[0].length ?? 0;
  const places = whole === '0' ? Math.max(PLACES, zeros + 2) : PLACES;
  const kept = fraction.slice(0, places).replace(/0+$/, '');
  return kept ? `${whole}.${kept}` : whole;
}

/** More decimals than any token has. */
export const FINEST = 36;
export const isAmount = (text: string): boolean => /^\d+(\.\d{1,36})?$/.test(text);

/** Of an equal split. */
export const shareOf = (total: string, count: number): string =>
  isAmount(total) ? fromUnits(toUnits(total, FINEST) / BigInt(count || 1), FINEST) : total;

/** The highest share, once all are paid out; the earlier one of two equal ones. */
export function resolveBestLuckClaim(packet: RedpacketDetailRecord): RedpacketClaim | undefined {
  const { type, status, count, claims } = packet;
  const paid = claims.filter((claim) => claim.status === 'success');
  const isShared = status === 'completed' && claims.every((claim) => claim.status !== 'pending');
  if (type !== 'lucky' || !isShared || count < 2 || paid.length < 2) return undefined;
  const time = ({ claimedAt }: RedpacketClaim) => Date.parse(claimedAt) || Infinity;
  return paid.reduce((best, claim) => {
    const difference = Number(claim.amount) - Number(best.amount);
    return difference > 0 || (difference === 0 && time(claim) < time(best)) ? claim : best;
  });
}
