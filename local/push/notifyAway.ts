import type { ImService } from '@/local/im/imService.types';
import { TYPES } from '@/platform/im/constants';
import { withEmojiCharacters } from '@/platform/im/engine/basicEmoji';
import type { ServiceMessage } from '@/platform/im/protocol';
import type { SendPush } from './firebase';

/** Signs for messages without text, since the language of a phone that is away isn't known here. */
const SIGNS: Partial<Record<ServiceMessage['type'], string>> = {
  [TYPES.MSG_FACE]: '🙂',
  [TYPES.MSG_IMAGE]: '📷',
  [TYPES.MSG_AUDIO]: '🎤',
  [TYPES.MSG_VIDEO]: '🎬',
  [TYPES.MSG_FILE]: '📎',
  [TYPES.MSG_LOCATION]: '📍',
};
/** A notification shows no more, and the whole may have 4 KB. */
const LONGEST = 300;

function textOf({ type, payload }: ServiceMessage): string {
  if ('text' in payload) return withEmojiCharacters(payload.text);
  const description = type === TYPES.MSG_CUSTOM && 'description' in payload && payload.description;
  return description || (SIGNS[type] ?? '💬');
}

function wordsOf(im: ImService, user: string, message: ServiceMessage) {
  const text = textOf(message);
  const line = Array.from(text).slice(0, LONGEST).join('');
  const name = message.nameCard || message.nick || message.from;
  if (message.conversationType !== TYPES.CONV_GROUP) return { title: name, message: line };
  return { title: im.groups.get(user, message.to).name, message: `${name}: ${line}` };
}

/** Brings messages to phones whose app is closed, as the app itself shows them in the background. */
export function notifyAway(im: ImService, send: SendPush): () => void {
  return im.onUndelivered(({ user, message }) => {
    const token = im.pushTokenOf(user);
    if (!token) return;
    const { conversationID } = message;
    send(token, {
      ...wordsOf(im, user, message),
      body: JSON.stringify({ conversationID }),
      channelId: 'messages',
      // The next message of the same chat takes this one's place.
      tag: conversationID,
    }).then(
      (outcome) => outcome === 'gone' && im.dropPushToken(token),
      (error: unknown) => console.error('[push] not sent', error),
    );
  });
}
