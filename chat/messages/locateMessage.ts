import { createAccountStore } from '@/foundation/session/perAccount';

/** A wish to see one message in the middle of its chat. */
export interface PendingLocateMessage {
  conversationID: string;
  /** As `getVornaMessageLocateId` gives it. */
  messageID: string;
  /** False only brings it into view; else it flashes as well. */
  highlight?: boolean;
  /** Either of them finds a message that is not loaded yet; `time` in seconds. */
  time?: number;
  sequence?: number;
}

/** Waits here until its chat is open; the open list takes it at once. */
export const pendingLocateMessage = createAccountStore<PendingLocateMessage | null>(null);

const LOCATE_IDS = ['ID', 'id', 'msgID', 'messageID'] as const;

/** The id under which search results, quotes and rows mean the same message. */
export function getVornaMessageLocateId(
  message: Partial<Record<(typeof LOCATE_IDS)[number], unknown>>,
): string {
  const name = LOCATE_IDS.find((key) => message[key] !== undefined && message[key] !== null);
  return name ? String(message[name]) : '';
}
