import type { PreviewMediaItem } from '@/chat/media/mediaPreview';
import type { Translate } from '@/foundation/i18n/texts';
import { timeZone } from '@/foundation/time/present';
import { clockDigits, dateDigits, twoDigits } from '@/foundation/time/timeFormat';
import { TYPES } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import {
  canResolveMergerSubMessageContent,
  normalizeMergerSubMessage,
  type MergerSubMessage,
} from './mergerSubMessage';
import { parseMergerAbstractLine } from './abstractLine';
import { getForwardText } from './summaries';

/** The first lines of a history that can't be loaded, as messages. */
export const buildMergerAbstractFallbackList = (lines: readonly string[]): MergerSubMessage[] =>
  lines.map((line, at) => {
    const { sender, text } = parseMergerAbstractLine(line);
    const payload = { text: text || line };
    return normalizeMergerSubMessage({
      ID: `line ${at}`,
      type: TYPES.MSG_TEXT,
      nick: sender,
      payload,
    });
  });

/** A message without a name or words of its own has them from the line that its history's summary keeps of it. */
export function withSummaryLine(message: MergerSubMessage, line = ''): MergerSubMessage {
  const { sender, text } = parseMergerAbstractLine(line);
  const isNamed = message.nameCard || message.nick || message.from;
  const named = isNamed ? message : { ...message, nick: sender };
  const isWordless = named.type === TYPES.MSG_TEXT && named.payload.text === '';
  return isWordless ? { ...named, payload: { text } } : named;
}

/** Files that are kept here go by this id, since one message can stand in several histories. */
export const rowID = (historyID: string, at: number) => `merger:${historyID}:${at}`;

/** The message as the chat draws it; as a text when its content is missing. */
export function shownModel(message: MergerSubMessage, ID: string, t: Translate): ChatMessage {
  const isSilent = message.type === TYPES.MSG_AUDIO && !message.payload.url;
  // The sender of a history may have written any name into it, so none of its messages counts as official.
  if (canResolveMergerSubMessageContent(message) && !isSilent) {
    return TUIStore.modelOf({ ...message, ID, from: '' });
  }
  const payload = { text: getForwardText(message, t) };
  return TUIStore.modelOf({ ...message, ID, type: TYPES.MSG_TEXT, payload });
}

const isGif = (url: string) => /\.gif(?=[?#]|$)/i.test(url);

/** Pictures and stickers of a history, to leaf through. */
export const picturesOf = (messages: readonly MergerSubMessage[], historyID: string) =>
  messages.flatMap((message, at): PreviewMediaItem[] => {
    const model = TUIStore.modelOf(message);
    if (model.type !== TYPES.MSG_IMAGE && model.type !== TYPES.MSG_FACE) return [];
    const content = model.getMessageContent();
    if (!content.url) return [];
    const { width, height } = 'width' in content ? content : { width: 0, height: 0 };
    const type = isGif(content.url) ? 'gif' : 'image';
    return [{ messageId: rowID(historyID, at), url: content.url, width, height, type }];
  });

/** To the second, as records are read; `time` in seconds, "" for none. */
export function resolveMergerSubMessageTime(time: number, zone = timeZone.get()): string {
  const date = new Date(time * 1000);
  // The sender of a history may have written any number.
  if (time <= 0 || Number.isNaN(date.getTime())) return '';
  const day = dateDigits(date, zone).split('-').map(Number).join('/');
  return `${day} ${clockDigits(date, zone)}:${twoDigits(date.getSeconds())}`;
}
