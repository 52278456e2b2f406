import { createStore } from '@/foundation/flow/store';
import { TYPES } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { IMMessage } from '@/platform/im/models';

/** What had come into a chat since somebody was last in it. */
export interface NewMessages {
  conversationID: string;
  count: number;
  /** Of the newest of them. */
  lastSequence: number;
}

/** As many fill a screen; fewer are seen at once. */
const WORTH_A_WAY = 10;

/** Of the chat that was opened last; nothing where there is little to catch up on. */
export const newMessages = createStore<NewMessages | undefined>(undefined);

/** Opening a chat reads it: what was new is noted before. */
export function noteNewMessages(conversationID: string): void {
  const known = TUIStore.getConversationModel(conversationID);
  const count = known?.unreadCount ?? 0;
  const lastSequence = known?.lastMessage?.lastSequence ?? 0;
  newMessages.set(count < WORTH_A_WAY ? undefined : { conversationID, count, lastSequence });
}

/** Undefined until the history has been read so far back. */
export function findFirstNew<M extends Pick<IMMessage, 'flow' | 'type' | 'sequence'>>(
  messages: readonly M[],
  { count, lastSequence }: Pick<NewMessages, 'count' | 'lastSequence'>,
): M | undefined {
  let left = count;
  return messages.findLast(({ flow, type, sequence = Infinity }) => {
    if (flow === 'in' && type !== TYPES.MSG_GRP_TIP && sequence <= lastSequence) left -= 1;
    return left === 0;
  });
}
