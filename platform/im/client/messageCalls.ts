import { EVENT, TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';
import type { IMChat } from './chat.types';
import { done, type ChatConnection } from './chatConnection';
import { transcribeVoice } from './voiceToText';

type MessageCalls = Pick<
  IMChat,
  | 'revokeMessage'
  | 'deleteMessage'
  | 'getMessageList'
  | 'searchCloudMessages'
  | 'downloadMergerMessage'
  | 'convertVoiceToText'
>;

interface Options {
  api: string;
  userSig: string;
  /** Keeps an unsent message from being sent later. */
  withdraw(message: IMMessage): void;
}

/** Reads, finds, recalls and deletes messages. */
export function createMessageCalls(
  { userID, call, events, records }: ChatConnection,
  { api, userSig, withdraw }: Options,
): MessageCalls {
  return {
    async revokeMessage(message) {
      const { ID, conversationID } = message;
      const revoked = records.received(await call('revokeMessage', { ID, conversationID }));
      events.emit(EVENT.MESSAGE_REVOKED, { data: [{ ID, conversationID, revoker: userID }] });
      return done({ message: revoked });
    },
    async deleteMessage(messages) {
      const byConversation = new Map<string, IMMessage[]>();
      for (const message of messages) {
        const { conversationID } = message;
        byConversation.set(conversationID, [
          ...(byConversation.get(conversationID) ?? []),
          message,
        ]);
      }
      for (const [conversationID, together] of byConversation) {
        const known = together.filter((message) => message.sequence !== undefined);
        // An unsent message must not go out later, when the connection is back.
        for (const message of together) if (!known.includes(message)) withdraw(message);
        if (known.length > 0) {
          await call('deleteMessages', { conversationID, IDs: known.map(({ ID }) => ID) });
        }
        const IDs = together.map(({ ID }) => ID);
        events.emit(EVENT.MESSAGE_DELETED, { data: { conversationID, IDs } });
      }
      return done(undefined);
    },
    async getMessageList({ conversationID, nextReqMessageID, count }) {
      const before = nextReqMessageID ? Number(nextReqMessageID) : undefined;
      const page = await call('getMessages', { conversationID, count, before });
      const oldest = page.messageList[0]?.sequence;
      return done({
        messageList: page.messageList.map(records.received),
        nextReqMessageID: page.isCompleted || !oldest ? '' : String(oldest),
        isCompleted: page.isCompleted,
      });
    },
    async searchCloudMessages({ conversationID, keywordList, keywordListMatchType, cursor }) {
      const matchAll = keywordListMatchType === 'and';
      const request = { conversationID, keywordList, matchAll, cursor };
      let page = await call('searchMessages', request);
      while (page.found.length === 0 && page.cursor) {
        page = await call('searchMessages', { ...request, cursor: page.cursor });
      }
      const { totalCount, cursor: next, found } = page;
      const searchResultList = found.map((one) => ({
        ...one,
        messageList: one.messageList.map(records.received),
      }));
      return done({ totalCount, cursor: next, searchResultList });
    },
    async downloadMergerMessage(message) {
      const { ID, conversationID } = message;
      const carried = message.type === TYPES.MSG_MERGER ? message.payload.messageList : undefined;
      if (carried) return done({ messageList: carried });
      return done(await call('downloadMerger', { ID, conversationID }));
    },
    async convertVoiceToText({ message, language }) {
      const url = message.type === TYPES.MSG_AUDIO ? message.payload.url : '';
      const result = await transcribeVoice({ api, userID, userSig, url, language });
      return done({ result });
    },
  };
}
