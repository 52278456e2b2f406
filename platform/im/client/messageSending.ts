import { singleFlight } from '@/foundation/flow/singleFlight';
import { ERROR_CODE, EVENT } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';
import { uploadAttachments } from './attachments';
import type { SendGuard } from './chat.types';
import { ChatError } from './chatError';
import { done, SEND_PATIENCE, type ChatConnection } from './chatConnection';
import { outgoing } from './drafts';
import type { UploadFile } from './upload.types';

interface SendingOptions {
  api: string;
  userSig: string;
  uploadFile: UploadFile;
  guard?: Omit<SendGuard, 'check'> & { check(message: IMMessage): Promise<unknown> };
  /** Removes a message that still waits for a connection. */
  withdraw(ID: string): void;
}

function codeOf(error: unknown): number | string | undefined {
  const code: unknown = error instanceof Object && 'code' in error ? error.code : undefined;
  return typeof code === 'number' || typeof code === 'string' ? code : undefined;
}

/** Sends messages with their files, and reports the progress of each. */
export function createMessageSending(
  { userID, call, events, records }: ChatConnection,
  { api, userSig, uploadFile, guard, withdraw }: SendingOptions,
) {
  const tell = (message: IMMessage) => events.emit(EVENT.MESSAGE_CHANGED, { data: [message] });

  async function bring(message: IMMessage) {
    message.status = 'unSend';
    delete message._error;
    delete message._errorCode;
    tell(message);
    try {
      if (guard) {
        await guard.check(message);
        // The failure timer of the list starts anew after the checks.
        tell(message);
      }
      const post = {
        api,
        uploadFile,
        authorization: `Bearer ${userID}:${userSig}`,
        waitForLine: () => call('beat', null, SEND_PATIENCE),
      };
      await uploadAttachments(message, post, (progress) => {
        message.progress = progress;
        tell(message);
      });
      delete message.progress;
      if (message.isDeleted)
        throw new ChatError(ERROR_CODE.REFUSED_HERE, 'The message was deleted meanwhile');
      const sent = await call('sendMessage', outgoing(message), SEND_PATIENCE);
      Object.assign(message, records.received(sent));
    } catch (error) {
      delete message.progress;
      message.status = 'fail';
      message._error = error;
      const code = codeOf(error);
      if (code !== undefined) message._errorCode = code;
      tell(message);
      guard?.onFailed(error);
      throw error;
    }
    tell(message);
    return done({ message });
  }

  /** Sends a message. Nothing else changes the sending status of messages. */
  const send = singleFlight(
    (message: IMMessage) => (guard ? guard.around(() => bring(message)) : bring(message)),
    // A message that is on its way isn't sent a second time.
    (message) => message.ID,
  );

  /** Gives up an unsent message, which must not be sent once there is a connection again. */
  const takeBack = (message: IMMessage) => {
    message.isDeleted = true;
    withdraw(message.ID);
  };
  return { send, takeBack };
}
