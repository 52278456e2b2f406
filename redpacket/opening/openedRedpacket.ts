import { createAccountStore } from '@/foundation/session/perAccount';
import type { RedpacketCardPayload } from '@/redpacket/cards/cardPayloads';

interface OpenedRedpacket {
  card: RedpacketCardPayload;
  /** Undefined between two people. */
  groupId?: string;
  /** As the chat has them; empty where it doesn't know who gave the red packet. */
  senderId: string;
  senderName: string;
  senderAvatar: string;
}

/** The open envelope. A store, since it outlives the row of the list that was tapped. */
export const openedRedpacket = createAccountStore<OpenedRedpacket | null>(null);

export const openRedpacket = (opened: OpenedRedpacket): void => openedRedpacket.set(opened);
export const closeRedpacket = (): void => openedRedpacket.set(null);
