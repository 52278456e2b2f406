import { useCallback, useSyncExternalStore } from 'react';
import { asNumber, asText, isRecord } from '@/foundation/api/records';
import { MessageQuoteTypeEnum, StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import type { MessageReply } from '@/platform/im/models/messages';
import { parseJsonRecord } from '@/platform/im/customPayload';

/** The quote in an answer; undefined for other messages. */
export function parseMessageReply(cloudCustomData: string): MessageReply | undefined {
  if (!cloudCustomData.includes('messageReply')) return undefined;
  const reply = parseJsonRecord(cloudCustomData)?.messageReply;
  if (!isRecord(reply)) return undefined;
  const type = asNumber(reply.messageType) ?? MessageQuoteTypeEnum.TYPE_NONE;
  return {
    version: 1,
    messageID: asText(reply.messageID) ?? '',
    messageAbstract: asText(reply.messageAbstract) ?? '',
    messageSender: asText(reply.messageSender) ?? '',
    messageType: type in MessageQuoteTypeEnum ? type : MessageQuoteTypeEnum.TYPE_NONE,
    messageTime: asNumber(reply.messageTime) ?? 0,
    messageSequence: asNumber(reply.messageSequence) ?? 0,
  };
}

/** The quoted message as it stands now, where it is loaded. */
export function useLoadedMessage(ID: string): ChatMessage | undefined {
  const subscribe = useCallback(
    (onChange: () => void) => TUIStore.watch(StoreName.CHAT, { messageList: onChange }),
    [],
  );
  const read = () => (ID ? TUIStore.getMessageModel(ID) : undefined);
  return useSyncExternalStore(subscribe, read, read);
}
