import { requestChatFollowLatest } from '@/chat/core/followLatest';
import { buildChatConversationID } from '@/foundation/chat/conversationIds';
import { waitForIMChat } from '@/foundation/chat/chatClient';
import { getImLoginPromise } from '@/chat/session/imSession';
import { AppError } from '@/foundation/errors/appError';
import { whileSignedIn } from '@/foundation/session/perAccount';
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
  /** The payer. */
  userId: string;
  /** Left out for a bare address, whose owner isn't known. */
  peerUserId?: string;
}

/**
 * Sends the card of a payment to its receiver. Once begun, the message is in the chat, which sends it again after a
 * failure; repeated calls still make one card.
 */
export async function sendTransferChatMessage(transfer: TransferMessage): Promise<void> {
  const to = transfer.peerUserId?.trim();
  if (!to) return;
  const isHere = whileSignedIn();
  // The card waits until the payer is signed in again: no other account may send it.
  if (!(await isSignedIn()) || !isHere()) {
    throw new AppError('notBegun', undefined, 'IM 未就绪，无法发送转账消息');
  }
  const conversationID = buildChatConversationID(to, 'c2c');
  requestChatFollowLatest({ conversationID, source: 'transfer-send' });
  const login = getImLoginPromise();
  await TUIChatService.sendCustomMessage({
    ID: transferMessageID(transfer.userId, transfer.txHash),
    to,
    conversationType: TYPES.CONV_C2C,
    payload: transferElement(transfer),
  }).catch((error: unknown) => {
    // A sign-out ends the chat first, which then refuses what it was sending.
    throw getImLoginPromise() === login
      ? error
      : new AppError('notBegun', undefined, String(error));
  });
}
