import type { IMMessage } from '@/platform/im/models/messages';
import { TYPES } from '@/platform/im/constants';
import {
  buildChatMediaCacheFileName,
  isRemoteChatMediaUri,
  resolveChatMediaCacheScope,
  type ChatMediaCacheRequest,
} from '@/chat/media/mediaNames';

/** A file to download or open. */
export interface ChatFilePayload {
  name: string;
  /** "" when the sender named none that leads to a server. */
  url: string;
  /** Bytes, as the sender says. */
  size?: number;
  /** The user's own copy. Never taken from a message of another user, who could name any file on this device. */
  localUri?: string;
  messageId?: string;
}

/** Undefined for messages without a file. */
export function parseChatFileMessage(message: IMMessage): ChatFilePayload | undefined {
  if (message.type !== TYPES.MSG_FILE) return undefined;
  const { fileName, fileUrl, fileSize } = message.payload;
  const name = fileName.trim();
  const url = isRemoteChatMediaUri(fileUrl) ? fileUrl.trim() : '';
  const localUri = message.flow === 'out' ? message.localFile?.uri : undefined;
  if (!name && !url && !localUri) return undefined;
  return { name: name || 'file', url, size: fileSize, localUri, messageId: message.ID };
}

export const mediaRequestOf = ({
  url,
  name,
  messageId,
}: ChatFilePayload): ChatMediaCacheRequest => ({
  sourceUri: url,
  kind: 'file',
  messageId,
  fileName: name,
});

/** Every card and every tap of the same file meet under this key. */
export const getChatFileTransferKey = (file: ChatFilePayload): string =>
  `${resolveChatMediaCacheScope()}:${buildChatMediaCacheFileName(mediaRequestOf(file))}`;
