import { requestChatFollowLatest } from '@/chat/core/followLatest';
import { waitForIMChat } from '@/chat/session/imSession';
import { AppError } from '@/foundation/errors/appError';
import { TYPES } from '@/platform/im/constants';
import { TUIChatService } from '@/platform/im/engine';
import { transferElement, type TransferClaim } from './transferPayload';

const PATIENCE_MS = 4000;

interface TransferMessage extends TransferClaim {
  /** Who has paid. */
  userId: string;
  /** Left out for a bare address, whose owner nobody knows. */
  peerUserId?: string;
}

/**
 * Shows a payment to its receiver. Once begun, the message stands in the chat and is the chat's to send
 * again. Its id follows from the payment, so that however often this is called, there is one card.
 */
export async function sendTransferChatMessage(transfer: TransferMessage): Promise<void> {
  const to = transfer.peerUserId?.trim();
  if (!to) return;
  if (!(await waitForIMChat(PATIENCE_MS))) {
    throw new AppError('notBegun', undefined, 'IM 未就绪，无法发送转账消息');
  }
  requestChatFollowLatest({ conversationID: `C2C${to}`, source: 'transfer-send' });
  await TUIChatService.sendCustomMessage({
    ID: `${transfer.userId}-${transfer.txHash.trim()}`,
    to,
    conversationType: TYPES.CONV_C2C,
    payload: transferElement(transfer),
  });
}
