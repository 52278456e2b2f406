import { createStore } from '@/foundation/flow/store';
import type { ConversationModel } from '@/platform/im/models';

/** Every conversation that each user of this device has seen since the app started. */
const retained = new Map<string, Map<string, ConversationModel>>();
const version = createStore(0);

const ownerKey = (owner: string) => owner.trim() || 'anonymous';
const idOf = ({ conversationID }: ConversationModel) => conversationID.trim();

export const subscribeConversationRetention = version.subscribe;
export const getConversationRetentionSnapshot = version.get;

/** Remembers these, so that none vanishes from the list unless the user deletes it or leaves it. */
export function retainConversationList(
  owner: string,
  conversations: readonly ConversationModel[],
): void {
  const key = ownerKey(owner);
  const known = retained.get(key) ?? new Map<string, ConversationModel>();
  retained.set(key, known);
  let hasChanged = false;
  for (const conversation of conversations) {
    const id = idOf(conversation);
    if (!id || known.get(id) === conversation) continue;
    known.set(id, conversation);
    hasChanged = true;
  }
  if (hasChanged) version.set((count) => count + 1);
}

/** The given conversations in their order, then those that only we remember. */
export function getRetainedConversationList(
  owner: string,
  conversations: readonly ConversationModel[],
): ConversationModel[] {
  const byId = new Map<string, ConversationModel>();
  const rest = retained.get(ownerKey(owner))?.values() ?? [];
  for (const conversation of [...conversations, ...rest]) {
    const id = idOf(conversation);
    if (id && !byId.has(id)) byId.set(id, conversation);
  }
  return [...byId.values()];
}

/** For conversations that the user has deleted and groups that were left or disbanded. */
export function forgetRetainedConversation(conversationID: string): void {
  const id = conversationID.trim();
  const holders = [...retained.values()].filter((known) => known.delete(id));
  if (holders.length > 0) version.set((count) => count + 1);
}
