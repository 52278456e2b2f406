import { useEffect } from 'react';
import { placementOf, wordsOfMessage } from '@/chat/kinds/kindTable';
import { listenToChat } from '@/foundation/chat/chatClient';
import { t } from '@/foundation/i18n/texts';
import { senderNameOf } from '@/foundation/people/shownNick';
import { announce } from '@/platform/device/announce';
import { EVENT } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';

/** After an absence the newest will do. */
const MOST_AT_ONCE = 3;

/** Messages that the service hasn't stored, such as call signals, are in no list. */
const isShown = (message: IMMessage) =>
  message.sequence !== undefined && placementOf(message) !== 'hidden';

function spokenLine(message: IMMessage): string {
  const words = wordsOfMessage(message, t);
  // Lines about events in the chat have no sender.
  if (placementOf(message) === 'line') return words;
  return `${senderNameOf(message, t)}: ${words}`;
}

function readAloud(messages: readonly IMMessage[]): void {
  for (const message of messages.filter(isShown).slice(-MOST_AT_ONCE))
    announce(spokenLine(message));
}

const announceNewMessages = (conversationID: string) =>
  listenToChat({
    [EVENT.MESSAGE_RECEIVED]: ({ data }) =>
      readAloud(data.filter((message) => message.conversationID === conversationID)),
  });

/** Reads new messages aloud for users of a screen reader, while their chat is open. */
export function useReadAloud(conversationID: string): void {
  useEffect(() => announceNewMessages(conversationID), [conversationID]);
}
