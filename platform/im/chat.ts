/*
 * Opens no chat: a call throws at once, before returning anything.
 */
import { ChatError } from './chatError';
import type { OpenChat } from './createEngine';

export const openChat: OpenChat = () => {
  throw new ChatError(-1, 'The line to the chat service is still being built');
};
