import { asNumber } from '@/foundation/api/records';
import type { TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';
import { parseJsonRecord } from '@/platform/im/customPayload';

/** How long a voice message is, in whole seconds; at least one. */
export function voiceSeconds({
  payload,
  cloudCustomData,
}: Pick<IMMessage<typeof TYPES.MSG_AUDIO>, 'payload' | 'cloudCustomData'>): number {
  const told = asNumber(parseJsonRecord(cloudCustomData)?.vornaAudioDurationSec) ?? 0;
  const seconds = payload.second > 0 ? payload.second : told;
  return Math.max(1, Math.round(seconds));
}
