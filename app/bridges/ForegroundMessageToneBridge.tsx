import { useEffect } from 'react';
import { getIMChat } from '@/chat/session/imSession';
import { installForegroundMessageTone } from '@/chat/session/messageTone';
import { readCurrentConversationID } from '@/chat/history/paging';
import { useAuth } from '@/foundation/session/AuthProvider';

const LOOK_AGAIN_MS = 1200;

/** Sounds when somebody writes in a chat that is not on screen. */
export function ForegroundMessageToneBridge() {
  const { auth } = useAuth();
  const currentUserID = auth?.im.userId;
  useEffect(() => {
    if (!currentUserID) return undefined;
    let end = () => {};
    const install = () => {
      const chat = getIMChat();
      if (!chat) return;
      clearInterval(timer);
      end = installForegroundMessageTone({
        chat,
        currentUserID,
        getCurrentConversationID: readCurrentConversationID,
      });
    };
    const timer = setInterval(install, LOOK_AGAIN_MS);
    install();
    return () => {
      clearInterval(timer);
      end();
    };
  }, [currentUserID]);
  return null;
}
