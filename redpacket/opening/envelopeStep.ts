import type { Redpacket } from '@/foundation/api/redpackets';
import { claimOf, roleIn } from '../rules/people';
import type { Share } from './takeShare';

/** What has become of the tap on "Open". */
export type Attempt = null | 'running' | 'failed' | 'forbidden' | 'noWallet' | Share;

export type EnvelopeStep =
  | 'reading'
  | 'unread'
  /** There may be a share in it for whoever looks at it. */
  | 'ready'
  | 'opening'
  | 'failed'
  | 'noWallet'
  /** The share has just been taken. */
  | 'won'
  /** It was taken before: the details say more. */
  | 'taken'
  /** Such as to whoever has left the group: another try would end the same way. */
  | 'forbidden'
  | 'closed';

interface Facts {
  packet: Redpacket | undefined;
  ids: readonly string[];
  isReading: boolean;
  attempt: Attempt;
  hasWallet: boolean;
}

export function envelopeStep({ packet, ids, isReading, attempt, hasWallet }: Facts): EnvelopeStep {
  if (attempt === 'running') return 'opening';
  if (attempt !== null && typeof attempt === 'object') return 'won';
  if (!packet) return isReading ? 'reading' : 'unread';
  const mine = claimOf(packet, ids)?.status;
  if (attempt === null && mine !== undefined && mine !== 'failed') return 'taken';
  if (attempt === 'forbidden') return 'forbidden';
  if (packet.status !== 'funded' || roleIn(packet, ids) !== 'recipient') return 'closed';
  if (attempt === 'noWallet' && !hasWallet) return 'noWallet';
  return attempt === 'failed' || mine === 'failed' ? 'failed' : 'ready';
}
