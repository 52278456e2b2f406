import type { IMMessage } from '@/platform/im/models/messages';

export type SendFailureReason = 'timeout' | 'muted' | 'blacklist';

/** An own message that has not been delivered. */
export interface SendFailureRecord {
  /** From then on it counts as failed, in ms; before that it is on its way. */
  failAtMs: number;
  reason?: SendFailureReason;
  /** Restores the message after a restart; kept until it is delivered or deleted. */
  message: IMMessage;
}

/** A message without an answer for this long has failed; an upload that moves on is an answer. */
const PATIENCE_MS = 15_000;

interface Situation {
  now: number;
  /** The refusal of the service or of the app's own rules. */
  refusal?: 'muted' | 'blacklist';
}

const serializeSendFailureMessage = (message: IMMessage): IMMessage => {
  const { _error, progress, ...data } = message;
  return { ...data, status: 'fail' } as IMMessage;
};

/** The stored record of an own message, updated each time that the message changes. */
export function nextSendFailure(
  known: SendFailureRecord | undefined,
  message: IMMessage,
  { now, refusal }: Situation,
): SendFailureRecord | undefined {
  if (message.isDeleted) return undefined;
  if (message.status === 'success') {
    // The service accepts messages that the peer has refused; only another try can change that.
    return known?.reason === 'blacklist' ? known : undefined;
  }
  if (message.status === 'unSend') {
    return {
      failAtMs: now + PATIENCE_MS,
      reason: 'timeout',
      message: serializeSendFailureMessage(message),
    };
  }
  const failAtMs = Math.min(known?.failAtMs ?? now, now);
  const reason = refusal ?? (known && known.failAtMs <= now ? known.reason : undefined);
  return { failAtMs, ...(reason && { reason }), message: serializeSendFailureMessage(message) };
}
