import { requestChatFollowLatest } from '@/chat/core/followLatest';
import { wordsOfMessage } from '@/chat/kinds/kindTable';
import { t } from '@/foundation/i18n/texts';
import { TYPES } from '@/platform/im/constants';
import { peerOf } from '@/platform/im/conversationIds';
import type { SendRequest } from '@/platform/im/engine/engine.types';
import type { Composer } from './composer';

type Direction = Pick<
  SendRequest<unknown>,
  'to' | 'conversationType' | 'answers' | 'answersAbstract'
>;

/**
 * Scrolls to the newest messages, and returns the receiver and the quoted message of the next send. Each send names its
 * conversation, since the user may look at another one by then.
 */
export function beginSend(composer: Composer, source: 'text-send' | 'media-send'): Direction {
  const { conversationID, isGroup, state } = composer;
  const { replyTo } = state.get();
  requestChatFollowLatest({ conversationID, source });
  // An answer with a picture doesn't need the mention that was written for it.
  composer.clearReply();
  return {
    to: peerOf(conversationID),
    conversationType: isGroup ? TYPES.CONV_GROUP : TYPES.CONV_C2C,
    answers: replyTo ?? undefined,
    answersAbstract: (replyTo && wordsOfMessage(replyTo, t)) || undefined,
  };
}
