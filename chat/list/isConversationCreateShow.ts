import { createStore } from '@/foundation/flow/store';

/** Whether the sheet that starts a chat is open. */
export const isConversationCreateShow = createStore(false);
