import type { OutgoingMessage } from '@/platform/im/protocol';
import { cardRecordOf, kindsOf, readCustomMessageWords } from '@/platform/im/customPayload';

/** Cards that people may send; all others called "vorna_…" or "redpacket…" come from the services alone. */
const OF_PEOPLE: ReadonlySet<string> = new Set(['vorna_token_transfer']);
const OFFICIAL = /^(vorna_|redpacket)|av_call|tuicall|callkit|calling/;

/** Where a message has no card, phones take these words for a tip about a red packet. */
const TIP = /红包|链上失败|未通过校验|确认超时/;

function speaksForVorna(message: OutgoingMessage): boolean {
  const card = cardRecordOf(message);
  if (Object.keys(card).length === 0) return TIP.test(readCustomMessageWords(message));
  return kindsOf(card).some((kind) => OFFICIAL.test(kind) && !OF_PEOPLE.has(kind));
}

/**
 * Whether a message speaks for Vorna: of a payment, a notice, a call. Nobody may send that in their own name. The list of
 * chats gets the payload alone, and may find another card there.
 */
export const isOfficial = (message: OutgoingMessage): boolean =>
  speaksForVorna(message) || speaksForVorna({ ...message, cloudCustomData: '' });
