import { createStore, useStore } from '@/foundation/flow/store';
import type { ChatConversation } from '@/platform/im/models/conversations';

type Conversations = ReadonlyMap<string, ChatConversation>;

/** Every conversation that each user of this device has seen since the app started. */
const retained = createStore<ReadonlyMap<string, Conversations>>(new Map());
const NONE: Conversations = new Map();

export const subscribeConversationRetention = retained.subscribe;

const ownerKey = (owner: string) => owner.trim() || 'anonymous';
const idOf = ({ conversationID }: ChatConversation) => conversationID.trim();

export const retainedBy = (owner: string): Conversations =>
  retained.get().get(ownerKey(owner)) ?? NONE;

/** Draws the caller again when one is added or forgotten. */
export const useRetainedBy = (owner: string): Conversations =>
  useStore(retained, () => retainedBy(owner));

/** Remembers these, so that none vanishes from the list unless the user deletes it or leaves it. */
export function retainConversationList(
  owner: string,
  conversations: readonly ChatConversation[],
): void {
  const known = retainedBy(owner);
  const news = conversations.filter((one) => idOf(one) && known.get(idOf(one)) !== one);
  if (news.length === 0) return;
  const next = new Map([...known, ...news.map((one) => [idOf(one), one] as const)]);
  retained.set((all) => new Map(all).set(ownerKey(owner), next));
}

/** The given conversations in their order, then those that only this device remembers. */
export function getRetainedConversationList(
  conversations: readonly ChatConversation[],
  known: Conversations,
): ChatConversation[] {
  const byId = new Map<string, ChatConversation>();
  for (const conversation of [...conversations, ...known.values()]) {
    const id = idOf(conversation);
    if (id && !byId.has(id)) byId.set(id, conversation);
  }
  return [...byId.values()];
}

/** For conversations that the user has deleted and groups that were left or disbanded. */
export function forgetRetainedConversation(conversationID: string): void {
  const id = conversationID.trim();
  retained.set((all) => {
    if (![...all.values()].some((known) => known.has(id))) return all;
    const without = (known: Conversations) => new Map([...known].filter(([key]) => key !== id));
    return new Map([...all].map(([owner, known]) => [owner, without(known)]));
  });
}
