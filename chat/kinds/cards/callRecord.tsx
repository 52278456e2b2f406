import { StyleSheet, View } from 'react-native';
import { isRecord, type UnknownRecord } from '@/foundation/api/records';
import { useTexts, type TextKey } from '@/foundation/i18n/texts';
import { Icon } from '@/foundation/ui/Icon';
import {
  businessIdOf,
  getRawCustomElemPayload,
  parseJsonRecord,
} from '@/platform/im/customPayload';
import { useBubbleColors } from '@/chat/kinds/bubble/bubbleColors';
import { BubbleText } from '@/chat/kinds/bubble/BubbleText';
import type { CardKind, CardProps } from './cardKind';

type CallKey = Extract<TextKey, `call.${string}`>;

const CALL_KITS = ['av_call', 'tuicall', 'callkit', 'calling'];

/** Calls of other clients come in many forms; these words identify them in both languages. */
const WORDS = {
  call: /通话|未接|无应答|忙线|挂断|call/,
  ended: /挂断|通话已结束|hangup|hang up|call ended/,
  canceled: /已取消|取消通话|主动取消|cancel/,
  missed: /未接|无应答|missed|no answer|not answer|timeout/,
  voice: /语音|audio|voice/,
};

const jsonOf = (value: unknown) => (isRecord(value) ? JSON.stringify(value) : String(value ?? ''));

/** Everything that a custom message says, for looking for words in it. */
function wordsOf(record: UnknownRecord, message: unknown): string {
  const { data, Data, description, desc, extension } = getRawCustomElemPayload(message);
  const pieces = [data, Data, description, desc, extension].map(jsonOf);
  const inner = pieces.map(parseJsonRecord).flatMap((json) => (json ? [json.Data, json.data] : []));
  return [...pieces, JSON.stringify(record), ...inner.map(jsonOf)].join(' ').toLowerCase();
}

/** The outcome of a call, or null for other messages. */
export function readCallRecord(record: UnknownRecord, message: unknown): CallKey | null {
  const isFromKit = CALL_KITS.some((kit) => businessIdOf(record).includes(kit));
  const words = wordsOf(record, message);
  if (!isFromKit && !WORDS.call.test(words)) return null;
  if (WORDS.ended.test(words)) return 'call.hangup';
  if (WORDS.canceled.test(words)) return 'call.canceled';
  if (WORDS.missed.test(words)) {
    return WORDS.voice.test(words) ? 'call.missedVoice' : 'call.missedCall';
  }
  return isFromKit ? 'call.hangup' : 'call.callMessage';
}

function CallRecord({ card, message }: CardProps<CallKey>) {
  const t = useTexts();
  const { text } = useBubbleColors(message);
  return (
    <View style={styles.line}>
      <Icon name="call-outline" size={16} color={text} />
      <BubbleText message={message}>{t(card as 'call.hangup')}</BubbleText>
    </View>
  );
}

export const callRecord: CardKind<CallKey> = {
  read: readCallRecord,
  placement: 'bubble',
  Element: CallRecord,
  preview: (key, t) => t(key as 'call.hangup'),
};

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
});
