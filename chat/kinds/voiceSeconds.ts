import { asNumber, asRecord } from '@/foundation/api/records';
import type { TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';
import { parseJsonRecord } from '@/platform/im/customPayload';

/** How long a voice message is, in whole seconds; at least one. Other clients name it in other places. */
export function voiceSeconds({
  payload,
  cloudCustomData,
}: Pick<IMMessage<typeof TYPES.MSG_AUDIO>, 'payload' | 'cloudCustomData'>): number {
  const { second, file, duration } = asRecord(payload);
  const told = parseJsonRecord(cloudCustomData)?.vornaAudioDurationSec;
  const seconds = [second, told, asRecord(file).duration, duration].map(asNumber);
  return Math.max(1, Math.round(seconds.find((one = 0) => one > 0) ?? 1));
}
