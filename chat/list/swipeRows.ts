import { createStore } from '@/foundation/flow/store';

/** The row whose actions show. There is one at most: opening another one closes it. */
export const openSwipeRow = createStore<string | null>(null);

export const dismissConversationSwipeActions = () => openSwipeRow.set(null);
