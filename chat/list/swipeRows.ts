import { createStore } from '@/foundation/flow/store';

/** The row whose actions show. There is one at most: opening another one closes it. */
export const openedSwipeRow = createStore<string | null>(null);

export const dismissConversationSwipeActions = () => openedSwipeRow.set(null);
