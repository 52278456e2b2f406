import type { TYPES } from '@/platform/im/constants';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import { parseChatFileMessage } from './chatFilePayload';
import { FileAttachmentCard } from './FileAttachmentCard';

/** The card of a file message; the bubble around it takes the taps. */
export function FileElement({ message }: { message: ChatMessage<typeof TYPES.MSG_FILE> }) {
  const { fileName, fileSize } = message.payload;
  return (
    <FileAttachmentCard
      name={fileName.trim() || 'file'}
      size={fileSize}
      sent={message.status === 'unSend' ? message.progress : undefined}
      transferPayload={parseChatFileMessage(message)}
    />
  );
}
