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
 * Brings the newest messages into view, and gives where the next one goes and what it answers. The
 * conversation is named with every send: by then the user may look at another one.
 */
export function beginSend(composer: Composer, source: 'text-send' | 'media-send'): Direction {
  const { conversationID, isGroup, state } = composer;
  const { replyTo } = state.get();
  requestChatFollowLatest({ conversationID, source });
  // Whoever answers with a picture has no use for the name that was written for the answer.
  composer.clearReply();
  return {
    to: peerOf(conversationID),
    conversationType: isGroup ? TYPES.CONV_GROUP : TYPES.CONV_C2C,
    answers: replyTo ?? undefined,
    answersAbstract: (replyTo && wordsOfMessage(replyTo, t)) || undefined,
  };
}
