import type { RedpacketDetailRecord } from '@/foundation/api/redpackets';
import { findClaimForUser, resolveRedpacketViewerRole } from '@/redpacket/rules/redpacketIdentity';
import type { ClaimedShare } from './claimRedpacketShare';

/** The result of the tap on "Open". */
export type ClaimAttempt =
  null | 'running' | 'failed' | 'forbidden' | 'claimed' | 'noWallet' | ClaimedShare;

export type RedpacketClaimUiState =
  | 'reading'
  | 'unread'
  /** The user may try to open it. */
  | 'ready'
  | 'opening'
  | 'failed'
  | 'noWallet'
  /** The share has just been taken. */
  | 'won'
  /** The share was taken before: the details show it. */
  | 'taken'
  /** The user may not open it, such as after leaving the group: another try would fail, too. */
  | 'forbidden'
  /** The service says that the user has had their share, and can't tell which. */
  | 'claimed'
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
  if (attempt === 'forbidden' || attempt === 'claimed') return attempt;
  if (packet.status !== 'funded' || resolveRedpacketViewerRole(packet, ids) !== 'recipient')
    return 'closed';
  if (attempt === 'noWallet' && !hasWallet) return 'noWallet';
  return attempt === 'failed' || mine === 'failed' ? 'failed' : 'ready';
}
