import { useEffect, useState } from 'react';
import { EVENT } from '@/platform/im/constants';
import { getIMChat, waitForIMChat } from './imSession';

const LOGIN_PATIENCE = { retries: 240, intervalMs: 500 };

/** Whether the chat service can be reached: false in a tunnel, true again as soon as it is behind. */
export function useIsChatReady(): boolean {
  const [isReady, setReady] = useState(() => getIMChat()?.isReady() ?? false);
  useEffect(() => {
    let isWanted = true;
    let end = () => {};
    void waitForIMChat(LOGIN_PATIENCE).then((chat) => {
      if (!chat || !isWanted) return;
      const look = () => setReady(chat.isReady());
      look();
      chat.on(EVENT.NET_STATE_CHANGE, look);
      end = () => chat.off(EVENT.NET_STATE_CHANGE, look);
    });
    return () => {
      isWanted = false;
      end();
    };
  }, []);
  return isReady;
}
