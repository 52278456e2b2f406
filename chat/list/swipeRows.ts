import { createStore } from '@/foundation/flow/store';

/** The row whose actions show. There is one at most: opening another one closes it. */
export const openSwipeRow = createStore<string | null>(null);

/** True until the click is through that a mouse gives when it lets go after a swipe. */
export const isRowSwiped = createStore(false);

export const dismissConversationSwipeActions = () => openSwipeRow.set(null);
