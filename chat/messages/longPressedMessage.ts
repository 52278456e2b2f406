import { createAccountStore } from '@/foundation/session/perAccount';
import type { ChatMessage } from '@/platform/im/models/messageModels';

/** A message that the user holds down, and where its bubble stands in the window. */
export interface HeldMessage {
  message: ChatMessage;
  bubble: { x: number; y: number; width: number; height: number };
}

/** Set by the row, cleared by the menu that shows for it. */
export const longPressedMessage = createAccountStore<HeldMessage | null>(null);
