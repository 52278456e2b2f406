/*
 * Keeps the message tone installed while a user is signed in, and installs it anew when the IM
 * user changes.
 */
import { useEffect } from 'react';
import { withEveryChat } from '@/foundation/chat/chatService';
import { installForegroundMessageTone } from '@/chat/session/messageTone';
import { readCurrentConversationID } from '@/chat/history/paging';
import { useAuth } from '@/foundation/session/AuthProvider';

/** Sounds when somebody writes in a chat that is not on screen. */
export function ForegroundMessageToneBridge() {
  const { auth } = useAuth();
  const currentUserID = auth?.im.userId;
  useEffect(() => {
    if (!currentUserID) return undefined;
    // The reader is passed as a function, not its result, so the current conversation can be
    // looked up later.
    return withEveryChat((chat) =>
      installForegroundMessageTone({
        chat,
        currentUserID,
        getCurrentConversationID: readCurrentConversationID,
      }),
    );
  }, [currentUserID]);
  return null;
}
