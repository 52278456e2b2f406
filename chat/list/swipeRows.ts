import { createAccountStore } from '@/foundation/session/perAccount';

/** The row whose actions are open; opening another one closes it. */
export const openedSwipeRow = createAccountStore<string | null>(null);

export const dismissConversationSwipeActions = () => openedSwipeRow.set(null);
