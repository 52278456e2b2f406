import { compareMessages } from '@/platform/im/engine/messageOrder';
import type { IMMessage } from '@/platform/im/models';

type Marked = Pick<IMMessage, 'ID' | 'sequence' | 'time'>;

/** Names one message, so that a page can be tested for reaching back to it. */
export interface MessageMarker {
  messageID?: string;
  sequence?: number;
}

/** The newest message of a conversation at one moment. */
export interface ConversationAnchor extends MessageMarker {
  conversationID: string;
  capturedAt: number;
  /** There was nothing yet, so the anchor marks nothing. */
  emptyAtCapture: boolean;
}

export function getMessageStableId({ ID, sequence }: Pick<Marked, 'ID' | 'sequence'>): string {
  return ID.trim() || (sequence === undefined ? '' : `seq:${sequence}`);
}

export const sortMessagesChronologically = <M extends Marked>(messages: readonly M[]): M[] =>
  [...messages].sort(compareMessages);

export function newestMessageMarker(messages: readonly Marked[]): MessageMarker | undefined {
  const newest = sortMessagesChronologically(messages).at(-1);
  if (!newest) return undefined;
  const messageID = getMessageStableId(newest) || undefined;
  return messageID || newest.sequence !== undefined
    ? { messageID, sequence: newest.sequence }
    : undefined;
}

export function sameMessageMarker(a?: MessageMarker, b?: MessageMarker): boolean {
  if (!a || !b) return false;
  if (a.messageID && b.messageID) return a.messageID === b.messageID;
  return a.sequence !== undefined && a.sequence === b.sequence;
}

/** Also true when the page reaches further back than the marked message. */
export function markerReachedInMessages(
  messages: readonly Marked[],
  marker?: MessageMarker,
): boolean {
  if (!marker) return false;
  const { messageID, sequence } = marker;
  return messages.some(
    (message) =>
      (messageID !== undefined && getMessageStableId(message) === messageID.trim()) ||
      (sequence !== undefined && message.sequence !== undefined && message.sequence <= sequence),
  );
}

export function reachedLowerBound(
  messages: readonly Marked[],
  anchor?: ConversationAnchor,
): boolean {
  return !!anchor && !anchor.emptyAtCapture && markerReachedInMessages(messages, anchor);
}
