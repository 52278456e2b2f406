import type { WalletTransaction } from '@/foundation/api/wallet/transactions';
import { isNativeToken } from '@/foundation/api/wallet/tokens';
import { isSameAddress } from '@/wallet/core/activeWallet';
import { groupDigits } from '@/wallet/core/assets/format';
import type { SentTransfer } from '@/wallet/core/transfer/sentTransfer';

interface Shown {
  wallet?: string;
  chainId?: string;
  tokenAddress?: string;
}

/** Payments that are made, but missing in the wallet's history, as when they couldn't be reported yet. */
export function unreportedRows(
  untold: readonly SentTransfer[],
  known: readonly WalletTransaction[],
  { wallet, chainId, tokenAddress }: Shown,
): WalletTransaction[] {
  const listed = new Set(known.map(({ txHash }) => txHash.toLowerCase()));
  const isMissing = ({ from, txHash, ...sent }: SentTransfer) =>
    isSameAddress(from, wallet) &&
    !listed.has(txHash.toLowerCase()) &&
    (!chainId || sent.chainId === chainId) &&
    (!tokenAddress || isSameToken(sent.tokenAddress, tokenAddress));
  return untold.filter(isMissing).map(({ from, sentAt, ...sent }) => ({
    ...sent,
    key: `${sent.chainId}:${sent.txHash}`,
    fromAddress: from,
    status: 'pending',
    txTime: sentAt ? new Date(sentAt).toISOString() : '',
    explorerUrl: null,
    otherUserId: sent.peerUserId ?? null,
    purpose: undefined,
  }));
}

const isSameToken = (one: string | undefined, other: string) =>
  isNativeToken(one) ? isNativeToken(other) : one?.toLowerCase() === other.toLowerCase();

export type Direction = 'in' | 'out' | 'other';

/** The direction as the wallet sees it; a payment to itself counts as received. */
export function directionOf(
  { fromAddress, toAddress }: WalletTransaction,
  wallet: string,
): Direction {
  if (isSameAddress(toAddress, wallet)) return 'in';
  return isSameAddress(fromAddress, wallet) ? 'out' : 'other';
}

const SIGNS: Record<Direction, string> = { in: '+', out: '-', other: '' };

/** The amount as the chain has it, never rounded. */
export const signedAmount = (
  { amount, symbol }: WalletTransaction,
  direction: Direction,
): string =>
  amount ? `${SIGNS[direction]}${groupDigits(amount)} ${symbol}`.trim() : symbol || '—';
