import { requestChatFollowLatest } from '@/chat/core/followLatest';
import { buildChatConversationID } from '@/foundation/chat/conversationIds';
import { waitForIMChat } from '@/foundation/chat/chatClient';
import { getImLoginPromise } from '@/chat/session/imSession';
import { AppError } from '@/foundation/errors/appError';
import { whileHere } from '@/foundation/session/perAccount';
import { TYPES } from '@/platform/im/constants';
import { TUIChatService } from '@/platform/im/engine';
import { transferElement, transferMessageID, type TransferClaim } from './tokenTransferPayload';

const PATIENCE_MS = 4000;

/** Right after the start the chat object is there before the login is through. */
async function isSignedIn(): Promise<boolean> {
  const login = (await waitForIMChat(PATIENCE_MS)) && getImLoginPromise();
  return (
    !!login &&
    login.then(
      () => true,
      () => false,
    )
  );
}

interface TransferMessage extends TransferClaim {
  /** Who has paid. */
  userId: string;
  /** Left out for a bare address, whose owner nobody knows. */
  peerUserId?: string;
}

/**
 * Shows a payment to its receiver. Once begun, the message stands in the chat and is the chat's to send
 * again; however often this is called, there is one card.
 */
export async function sendTransferChatMessage(transfer: TransferMessage): Promise<void> {
  const to = transfer.peerUserId?.trim();
  if (!to) return;
  const isHere = whileHere();
  // Their card waits for whoever has paid; nobody else may say it.
  if (!(await isSignedIn()) || !isHere()) {
    throw new AppError('notBegun', undefined, 'IM 未就绪，无法发送转账消息');
  }
  const conversationID = buildChatConversationID(to, 'c2c');
  requestChatFollowLatest({ conversationID, source: 'transfer-send' });
  await TUIChatService.sendCustomMessage({
    ID: transferMessageID(transfer.userId, transfer.txHash),
    to,
    conversationType: TYPES.CONV_C2C,
    payload: transferElement(transfer),
  });
}
