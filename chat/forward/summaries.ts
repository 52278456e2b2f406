import { wordsOfMessage } from '@/chat/kinds/kindTable';
import { voiceSeconds } from '@/chat/kinds/voiceSeconds';
import type { Translate } from '@/foundation/i18n/texts';
import { senderNameOf } from '@/foundation/people/shownNick';
import { TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';

const LONGEST = 120;
const MOST_LINES = 4;

/** A voice message is passed on as these words, never as a recording. */
export const getVoiceForwardText = (message: IMMessage, t: Translate): string | undefined =>
  message.type === TYPES.MSG_AUDIO
    ? t('forward.voice', { seconds: voiceSeconds(message) })
    : undefined;

/** A message in one line: its text, the name of its file, or its kind. */
export function getForwardText(message: IMMessage, t: Translate): string {
  const voice = getVoiceForwardText(message, t);
  if (voice) return voice;
  const words =
    (message.type === TYPES.MSG_FILE && message.payload.fileName.trim()) ||
    wordsOfMessage(message, t).trim();
  const isCard = message.type === TYPES.MSG_CUSTOM;
  if (isCard && words.length > LONGEST) return `${words.slice(0, LONGEST)}...`;
  return words || t('forward.message');
}

/** The first lines of a forwarded history, stored in it for readers who can't load the rest. */
export const buildMergerAbstractList = (messages: readonly IMMessage[], t: Translate): string[] =>
  messages.slice(0, MOST_LINES).map((message) => {
    const sender = senderNameOf(message, t);
    const line = getForwardText(message, t);
    return sender ? `${sender}: ${line}` : line;
  });
