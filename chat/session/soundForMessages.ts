import { readCurrentConversationID } from '@/chat/history/currentConversation';
import { withEveryChat } from '@/foundation/chat/chatClient';
import { myId } from '@/foundation/session/perAccount';
import { installForegroundMessageTone } from './messageTone';

/** Plays a tone for messages in chats that are not on screen. */
export function soundForMessages(): (() => void) | undefined {
  const currentUserID = myId();
  if (!currentUserID) return undefined;
  return withEveryChat((chat) =>
    installForegroundMessageTone({
      chat,
      currentUserID,
      getCurrentConversationID: readCurrentConversationID,
    }),
  );
}
