import { useSyncExternalStore } from 'react';
import { getIMChat, subscribeLine } from '@/foundation/chat/chatClient';

const isReady = () => getIMChat()?.isReady() ?? false;

/** Whether the chat service can be reached: false in a tunnel, true again as soon as it is behind. */
export const useIsChatReady = (): boolean => useSyncExternalStore(subscribeLine, isReady, isReady);
