/*
 * Reads from a failed message whether a mute or the peer's blacklist kept it back. Codes are
 * compared first, and wording counts only for errors without a numeric code.
 */
import { asRecord } from '@/foundation/api/records';
import { ERROR_CODE } from '@/platform/im/constants';
import { errorReason } from '@/foundation/errors/errorReason';

export const refusalCode = (error: unknown): number | undefined => {
  if (typeof error !== 'object' || error === null) return undefined;
  const { code, errorCode } = error as { code?: unknown; errorCode?: unknown };
  // Text such as '10010' counts as a number. A named code like 'VORNA_GROUP_MUTED' gives NaN and
  // so undefined, which is why the mute check compares that name separately.
  const known = Number(code ?? errorCode);
  return Number.isFinite(known) ? known : undefined;
};

/** Services that send no code say it in words. Where there is a code, words decide nothing. */
function isRefusalIn(words: RegExp, error: unknown): boolean {
  if (refusalCode(error) !== undefined) return false;
  const { message, msg } = asRecord(error);
  return words.test(String(message ?? msg ?? error ?? ''));
}
/**
 * An underscore is a word character, so 'GROUP_MUTED' doesn't match here, while 'you are muted'
 * does.
 */
const MUTED_WORDS = /\bmuted?\b|\bsilenced\b|禁言/i;
const BLOCKED_WORDS = /peer[_ ]blacklist|被对方拉黑|对方拒收/i;

interface FailedMessage {
  status: string;
  _errorCode?: number | string;
  _error?: unknown;
}

export function extractMuteErrorFromMessage(message: FailedMessage): boolean {
  if (message.status !== 'fail') return false;
  return (
    Number(message._errorCode) === ERROR_CODE.MUTED ||
    refusalCode(message._error) === ERROR_CODE.MUTED ||
    errorReason(message._error) === 'VORNA_GROUP_MUTED' ||
    isRefusalIn(MUTED_WORDS, message._error)
  );
}

export function extractBlacklistErrorFromMessage(message: FailedMessage): boolean {
  // This code is enough whatever the status; the other signs need a status of fail or unsend in
  // any case of letters.
  if (Number(message._errorCode) === ERROR_CODE.PEER_BLACKLIST) return true;
  if (!/^(fail|unsend)$/i.test(message.status)) return false;
  return (
    refusalCode(message._error) === ERROR_CODE.PEER_BLACKLIST ||
    isRefusalIn(BLOCKED_WORDS, message._error)
  );
}
