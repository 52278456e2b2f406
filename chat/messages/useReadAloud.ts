import { useEffect } from 'react';
import { wordsOfMessage } from '@/chat/kinds/kindTable';
import { listenToChat } from '@/foundation/chat/chatClient';
import { t } from '@/foundation/i18n/texts';
import { announce } from '@/platform/device/announce';
import { EVENT } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';

/** After an absence the newest will do. */
const MOST_AT_ONCE = 3;

function readAloud(messages: readonly IMMessage[]): void {
  for (const message of messages.slice(-MOST_AT_ONCE)) {
    const name = message.nameCard || message.nick || message.from;
    announce(`${name}: ${wordsOfMessage(message, t)}`);
  }
}

const announceNewMessages = (conversationID: string) =>
  listenToChat({
    [EVENT.MESSAGE_RECEIVED]: ({ data }) =>
      readAloud(data.filter((message) => message.conversationID === conversationID)),
  });

/** Whoever hears the app is told what the others say while their chat is open. */
export function useReadAloud(conversationID: string): void {
  useEffect(() => announceNewMessages(conversationID), [conversationID]);
}
