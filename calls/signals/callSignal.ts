import * as z from 'zod/mini';
import { id, readAs } from '@/foundation/schemas/schemas';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import { TYPES } from '@/platform/im/constants';
import { cardRecordOf, signalIdOf } from '@/platform/im/customPayload';
import type { IMMessage } from '@/platform/im/models/messages';

const LIVEKIT_CALL_SIGNAL_BIZ = 'vorna_livekit_call';

const person = z.catch(z.string().check(z.trim()), '');
const signal = z.object({
  action: z.enum(['invite', 'accepted', 'rejected', 'cancelled', 'timeout', 'ended', 'busy']),
  callId: id,
  mediaType: z.catch(z.enum(['audio', 'video']), 'audio'),
  callerImUserId: person,
  calleeImUserId: person,
});

/** A message of the call server about a call. */
export type LiveKitCallSignal = z.infer<typeof signal>;

/** Null for any other message, and for a signal from a person outside the call. */
export function parseSignalFromMessage(message: IMMessage, me: string): LiveKitCallSignal | null {
  if (message.type !== TYPES.MSG_CUSTOM) return null;
  const record = cardRecordOf(message);
  if (signalIdOf(record) !== LIVEKIT_CALL_SIGNAL_BIZ) return null;
  const read = readAs(signal, record);
  if (!read) return null;
  const { callerImUserId: caller, calleeImUserId: callee } = read;
  const { from, conversationType } = message;
  const isFromPart = isSystemImAccount(from) || from === caller || from === callee;
  // Members of a group get each other's signals; only the called person's phone rings.
  const isForMe = callee === me || (caller === me && conversationType === TYPES.CONV_C2C);
  const isUnnamed = callee === '' && conversationType === TYPES.CONV_C2C;
  return isFromPart && (isForMe || isUnnamed) ? read : null;
}
