import { EVENT } from '@/platform/im/constants';
import { toConversationID } from '@/platform/im/conversationIds';
import type { Conversation } from '@/platform/im/models/conversations';
import type { ServiceCalls } from '@/platform/im/protocol';
import type { IMChat } from './chat.types';
import { A_DAY, done, withoutData, type ChatConnection } from './chatConnection';

type ConversationCalls = Pick<
  IMChat,
  | 'getConversationList'
  | 'getConversationProfile'
  | 'setMessageRead'
  | 'markConversation'
  | 'pinConversation'
  | 'deleteConversation'
  | 'clearHistoryMessage'
  | 'setMessageRemindType'
  | 'getAllReceiveMessageOpt'
  | 'setAllReceiveMessageOpt'
  | 'setPushToken'
>;
type ConversationPage = ServiceCalls['getConversations']['result'];

const conversationIDs = (groupID?: string, userIDList: readonly string[] = []) => [
  ...(groupID ? [toConversationID(groupID, true)] : []),
  ...userIDList.map((one) => toConversationID(one, false)),
];

/** Calls about conversations and the notifications for them. */
export function createConversationCalls({
  call,
  events,
  records,
}: ChatConnection): ConversationCalls {
  /**
   * 0 stands for a row that doesn't know its newest message: where nobody knows it yet, what is there stays. Less than 0
   * stands for an emptied row: what has come since stays.
   */
  const upTo = (conversationID: string, newest: number | undefined) => ({
    conversationID,
    newest: newest ? Math.max(newest, 0) : (records.newestOf(conversationID) ?? newest),
  });
  const clear = async (
    name: 'clearHistory' | 'deleteConversation',
    conversationID: string,
    newest: number | undefined,
  ) => {
    const deleted = await call(name, upTo(conversationID, newest));
    // The service sends this event, too, but not if the connection breaks right after the call.
    events.emit(EVENT.MESSAGE_DELETED, { data: { conversationID, ...deleted } });
    return done(undefined);
  };

  return {
    async getConversationList() {
      // Each page shows at once; what changes meanwhile is newer than the page that had it.
      const all = new Map<string, Conversation>();
      const put = ({ data }: { data: Conversation[] }) =>
        data.forEach((one) => all.set(one.conversationID, one));
      const remove = ({ data }: { data: string[] }) => data.forEach((one) => all.delete(one));
      events.on(EVENT.CONVERSATION_LIST_UPDATED, put);
      events.on(EVENT.CONVERSATION_DELETED, remove);
      try {
        let coming: Promise<ConversationPage> | undefined = call('getConversations', {});
        while (coming) {
          const { conversationList, next }: ConversationPage = await coming;
          // The next page is on its way while this one is drawn.
          coming = next ? call('getConversations', { after: next }) : undefined;
          events.emit(EVENT.CONVERSATION_LIST_UPDATED, {
            data: conversationList.map(records.listed),
          });
        }
      } finally {
        events.off(EVENT.CONVERSATION_LIST_UPDATED, put);
        events.off(EVENT.CONVERSATION_DELETED, remove);
      }
      return done({ conversationList: [...all.values()] });
    },
    async getConversationProfile(conversationID) {
      return done({
        conversation: records.listed(await call('getConversation', { conversationID })),
      });
    },
    setMessageRead({ conversationID, newest, waits }) {
      const request = upTo(conversationID, newest);
      return withoutData(call('readConversation', request, waits ? A_DAY : undefined));
    },
    markConversation: (request) => withoutData(call('markConversations', request)),
    pinConversation: (request) => withoutData(call('pinConversation', request)),
    deleteConversation: (conversationID, newest) =>
      clear('deleteConversation', conversationID, newest),
    clearHistoryMessage: (conversationID, newest) => clear('clearHistory', conversationID, newest),
    setMessageRemindType({ messageRemindType, groupID, userIDList }) {
      const conversationIDList = conversationIDs(groupID, userIDList);
      return withoutData(call('setRemindType', { conversationIDList, messageRemindType }));
    },
    getAllReceiveMessageOpt: async () => done(await call('getReceiveOption', null)),
    setAllReceiveMessageOpt(option, hour = 0, minute = 0, second = 0, duration = 86_400) {
      const startSecond = (hour * 60 + minute) * 60 + second;
      return withoutData(call('setReceiveOption', { option, startSecond, duration }));
    },
    setPushToken: (token) => withoutData(call('setPushToken', { token }, A_DAY)),
  };
}
