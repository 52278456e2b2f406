import { useSyncExternalStore } from 'react';
import { getIMChat, subscribeIMConnection } from './chatClient';

const isReady = () => getIMChat()?.isReady() ?? false;

/** Whether the chat service can be reached: false in a tunnel, true again as soon as it is behind. */
export const useIsChatReady = (): boolean =>
  useSyncExternalStore(subscribeIMConnection, isReady, isReady);
