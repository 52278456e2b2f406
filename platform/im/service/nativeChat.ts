import { ChatError } from './chatError';

/**
 * Stands where a device's own chat module would be. Callers ask whether it is there before they offer
 * account-wide settings; the work itself is done by the chat object.
 */
export const TimJs = {
  call: async (manager: string, method: string): Promise<unknown> => {
    throw new ChatError(-1, `${manager}.${method} is answered by the chat object`);
  },
};
