import { createStore } from '@/foundation/flow/store';

/** Set by the media cache; until it is loaded there is nothing of anybody on disk. */
export const mediaScopes = createStore<{
  removeOf(userId: string): Promise<void>;
  removeOfOthers(userId: string): Promise<void>;
} | null>(null);

export const removeChatMediaOf = async (userId: string) => mediaScopes.get()?.removeOf(userId);
export const removeChatMediaOfOthers = async (userId: string) =>
  mediaScopes.get()?.removeOfOthers(userId);
