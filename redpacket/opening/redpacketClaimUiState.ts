import type { RedpacketDetailRecord } from '@/foundation/api/redpackets';
import { findClaimForUser, resolveRedpacketViewerRole } from '../rules/redpacketIdentity';
import type { ClaimedShare } from './claimRedpacketShare';

/** What has become of the tap on "Open". */
export type ClaimAttempt = null | 'running' | 'failed' | 'forbidden' | 'noWallet' | ClaimedShare;

export type RedpacketClaimUiState =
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

interface RedpacketClaimUiInput {
  packet: RedpacketDetailRecord | undefined;
  ids: readonly string[];
  isReading: boolean;
  attempt: ClaimAttempt;
  hasWallet: boolean;
}

export function resolveRedpacketClaimUiState({
  packet,
  ids,
  isReading,
  attempt,
  hasWallet,
}: RedpacketClaimUiInput): RedpacketClaimUiState {
  if (attempt === 'running') return 'opening';
  if (attempt !== null && typeof attempt === 'object') return 'won';
  if (!packet) return isReading ? 'reading' : 'unread';
  const mine = findClaimForUser(packet, ids)?.status;
  if (attempt === null && mine !== undefined && mine !== 'failed') return 'taken';
  if (attempt === 'forbidden') return 'forbidden';
  if (packet.status !== 'funded' || resolveRedpacketViewerRole(packet, ids) !== 'recipient')
    return 'closed';
  if (attempt === 'noWallet' && !hasWallet) return 'noWallet';
  return attempt === 'failed' || mine === 'failed' ? 'failed' : 'ready';
}
