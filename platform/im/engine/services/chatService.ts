import { singleFlight } from '@/foundation/flow/singleFlight';
import type {
  Answer,
  Draft,
  IMChat,
  IMChatEvents,
  MessagePage,
} from '@/platform/im/client/chat.types';
import { ChatError } from '@/platform/im/client/chatError';
import { ERROR_CODE, StoreName, TYPES } from '@/platform/im/constants';
import { isGroupConversation, peerOf } from '@/platform/im/conversationIds';
import type { ChatService, MessageSource, SendRequest } from '@/platform/im/engine/engine.types';
import { requireSession, type EngineContext } from '@/platform/im/engine/engineContext';
import { messageAbstract, QUOTE_TYPES } from '@/platform/im/engine/messageText';
import type { IMMessage, MessageReply } from '@/platform/im/models/messages';
import { oldestRead } from '@/platform/im/engine/timelines';

/** Messages fetched at a time on the way to a far one. */
const JUMP_PAGE = 200;
/** A quote is a line or two; the whole text stands in the message itself. */
const LONGEST_ABSTRACT = 500;
const WAITING_SIGN = 5000;
/** After more missed messages than this, a timeline restarts at the newest one. */
const MOST_MISSED = 10_000;
/** The same for messages restored from the device, which are dropped sooner. */
const MOST_MISSED_OF_KEPT = 200;
/** Added to the size of the first page when it replaces kept messages, so that it has room for new ones. */
const NEW_BESIDE_KEPT = 20;
/** How many messages of a closed conversation stay in memory; older ones are fetched again. */
const LONGEST_UNSEEN = 200;

export interface OwnChatService extends ChatService {
  /** Takes deleted messages out of the lists. */
  forget(deleted: IMChatEvents['onMessageDeleted']['data']): void;
}

export function createChatService(context: EngineContext): OwnChatService {
  const { store, timelines, models, t } = context;
  const openID = () => store.getData(StoreName.CONV, 'currentConversationID');

  const changeListeners = new Set<(conversationID: string) => void>();

  const publish = (conversationID: string) => {
    const timeline = timelines.get(conversationID);
    if (!timeline) return;
    changeListeners.forEach((tell) => tell(conversationID));
    if (conversationID !== openID()) {
      if (timeline.messages.length > LONGEST_UNSEEN) timelines.close(conversationID);
      return;
    }
    // First how far back it reaches: whoever hears of a page may ask at once for the next one.
    store.set(StoreName.CHAT, 'historyCursor', timeline.cursor ?? '');
    if (store.getData(StoreName.CHAT, 'isCompleted') !== timeline.isCompleted) {
      store.set(StoreName.CHAT, 'isCompleted', timeline.isCompleted);
    }
    if (store.getData(StoreName.CHAT, 'messageList') !== timeline.messages) {
      store.set(StoreName.CHAT, 'messageList', timeline.messages);
    }
  };

  const sendListeners = new Set<(message: IMMessage) => void>();

  const show = (messages: readonly IMMessage[]) => {
    for (const message of messages) {
      if (message.flow === 'out') sendListeners.forEach((tell) => tell(message));
    }
    const byConversation = new Map<string, IMMessage[]>();
    for (const message of messages) {
      const together = byConversation.get(message.conversationID);
      if (together) together.push(message);
      else byConversation.set(message.conversationID, [message]);
    }
    for (const [conversationID, together] of byConversation) {
      const timeline = timelines.get(conversationID);
      if (timeline && timelines.put(timeline, together)) publish(conversationID);
    }
  };

  /** Reads a page for a timeline; gives nothing when the login has ended meanwhile. */
  const readPage = async (
    conversationID: string,
    nextReqMessageID?: string,
    count?: number,
  ): Promise<MessagePage | undefined> => {
    const session = requireSession(context);
    const request = { conversationID, ...(nextReqMessageID && { nextReqMessageID }), count };
    const { data } = await session.chat.getMessageList(request);
    return context.session() === session ? data : undefined;
  };

  const align = singleFlight(
    (conversationID: string) =>
      timelines.open(conversationID).enqueue(async () => {
        const timeline = timelines.get(conversationID);
        if (!timeline) return;
        const isKept = () => timeline.keptFrom !== undefined;
        const count = isKept() ? timeline.messages.length + NEW_BESIDE_KEPT : undefined;
        const newest = () => readPage(conversationID, undefined, count);
        // A service that fails once must not leave the chat empty.
        let page = await newest().catch((error: unknown) => {
          if (error instanceof ChatError && error.code === ERROR_CODE.OFFLINE) throw error;
          return newest();
        });
        while (page && timelines.isParted(timeline, page)) {
          if (page.messageList.length > (isKept() ? MOST_MISSED_OF_KEPT : MOST_MISSED)) break;
          const older = await readPage(conversationID, page.nextReqMessageID, JUMP_PAGE);
          page = older && { ...older, messageList: [...older.messageList, ...page.messageList] };
        }
        if (!page || timelines.get(conversationID) !== timeline) return;
        timelines.align(timeline, page);
        publish(conversationID);
      }),
    (conversationID) => conversationID,
  );

  /** Loads older pages while `isWanted` says so, and shows them together at the end. */
  const loadOlder = (conversationID: string, isWanted: () => boolean, count?: number) =>
    timelines.open(conversationID).enqueue(async () => {
      const timeline = timelines.get(conversationID);
      if (!timeline) return;
      try {
        while (!timeline.isCompleted && isWanted()) {
          const page = await readPage(conversationID, timeline.cursor, count);
          if (!page) return;
          if (timeline.cursor === undefined) {
            timelines.align(timeline, page);
            continue;
          }
          timeline.cursor = page.nextReqMessageID;
          timeline.isCompleted = page.isCompleted;
          timelines.put(timeline, page.messageList);
        }
      } finally {
        publish(conversationID);
      }
    });

  const locate = (source: MessageSource) => {
    const { conversationID, ID, sequence, time } = source;
    const isMissing = () => {
      const timeline = timelines.get(conversationID);
      if (conversationID !== openID() || !timeline) return false;
      const known = timeline.byID.get(ID);
      const reached = oldestRead(timeline);
      // Messages restored from the device show before the service answers.
      if (!reached) return !known;
      // Passed its place and still not there: it was deleted. The oldest one is shown with what comes before it.
      const place = known?.sequence ?? sequence;
      if (place !== undefined) return (reached.sequence ?? 0) >= place;
      return time === undefined ? !known : reached.time >= time;
    };
    return loadOlder(conversationID, isMissing, JUMP_PAGE);
  };

  const forget: OwnChatService['forget'] = ({ conversationID, IDs, upTo }) => {
    const timeline = timelines.get(conversationID);
    if (!timeline) return;
    const isGone = ({ sequence }: IMMessage) =>
      upTo === undefined || (sequence !== undefined && sequence <= upTo);
    const gone = IDs ?? [...timeline.byID.values()].filter(isGone).map(({ ID }) => ID);
    if (timelines.remove(timeline, gone)) publish(conversationID);
  };

  /** Waits for what must come before a message; when that fails, the message is taken back. */
  const takeTurn = async (message: IMMessage, after: Promise<unknown>) => {
    // Restarts the failure timer of the list for as long as the message waits for its turn.
    const waits = setInterval(() => show([message]), WAITING_SIGN);
    try {
      await after;
    } catch (error) {
      message.isDeleted = true;
      show([message]);
      forget({ conversationID: message.conversationID, IDs: [message.ID] });
      throw error;
    } finally {
      clearInterval(waits);
    }
  };

  /** Shows an outgoing message below all others at once, and sends it after those before it. */
  const deliver = async (
    message: IMMessage,
    method: 'sendMessage' | 'resendMessage',
    after?: Promise<unknown>,
  ) => {
    const { chat } = requireSession(context);
    const newest = timelines.get(message.conversationID)?.messages.at(-1);
    // A slow clock must not put one's own words above what was just read.
    message.time = Math.max(Math.floor(Date.now() / 1000), newest?.time ?? 0);
    if (after) {
      show([message]);
      await takeTurn(message, after);
    }
    return chat[method](message);
  };

  const send = async <P>(
    request: SendRequest<P>,
    create: (chat: IMChat, draft: Draft<P>) => IMMessage,
  ): Promise<Answer<{ message: IMMessage }>> => {
    const { chat } = requireSession(context);
    const open = openID();
    const to = request.to ?? peerOf(open);
    const conversationType =
      request.conversationType ?? (isGroupConversation(open) ? TYPES.CONV_GROUP : TYPES.CONV_C2C);
    if (!to) throw new ChatError(ERROR_CODE.CONVERSATION_NOT_FOUND, 'No conversation is open');
    const { ID, cloudCustomData, answers, answersAbstract } = request;
    const message = create(chat, {
      ID,
      payload: request.payload,
      to,
      conversationType,
      cloudCustomData: answers
        ? withAnswered(answers, answersAbstract, cloudCustomData)
        : cloudCustomData,
    });
    return deliver(message, 'sendMessage', request.after);
  };

  /** The `cloudCustomData` of an answer, with a quote of the answered message. */
  const withAnswered = (answered: IMMessage, abstract?: string, cloudCustomData = ''): string => {
    // Taken back since the answer was begun, its words go nowhere.
    const quoted = timelines.get(answered.conversationID)?.byID.get(answered.ID) ?? answered;
    const words = quoted.isRevoked ? '' : (abstract ?? messageAbstract(quoted, t));
    const messageReply: MessageReply = {
      version: 1,
      messageID: quoted.ID,
      messageAbstract: words.slice(0, LONGEST_ABSTRACT),
      messageSender: quoted.nameCard || quoted.nick || quoted.from,
      messageType: QUOTE_TYPES[quoted.type] ?? 0,
      messageTime: quoted.time,
      messageSequence: quoted.sequence ?? 0,
    };
    return JSON.stringify({ ...readRecord(cloudCustomData), messageReply });
  };

  return {
    show,
    align,
    locate,
    followSends(listener) {
      sendListeners.add(listener);
      return () => void sendListeners.delete(listener);
    },
    restore(conversationID, kept) {
      if (timelines.restore(timelines.open(conversationID), kept)) publish(conversationID);
    },
    newest: timelines.newest,
    followChanges(listener) {
      changeListeners.add(listener);
      return () => void changeListeners.delete(listener);
    },
    forget,
    sendTextMessage: (request) => send(request, (chat, draft) => chat.createTextMessage(draft)),
    sendTextAtMessage: (request) => send(request, (chat, draft) => chat.createTextAtMessage(draft)),
    sendFaceMessage: (request) => send(request, (chat, draft) => chat.createFaceMessage(draft)),
    sendImageMessage: (request) => send(request, (chat, draft) => chat.createImageMessage(draft)),
    sendVideoMessage: (request) => send(request, (chat, draft) => chat.createVideoMessage(draft)),
    sendFileMessage: (request) => send(request, (chat, draft) => chat.createFileMessage(draft)),
    sendAudioMessage: (request) => send(request, (chat, draft) => chat.createAudioMessage(draft)),
    sendCustomMessage: (request) => send(request, (chat, draft) => chat.createCustomMessage(draft)),
    resendMessage: async (message) => deliver(models.recordOf(message), 'resendMessage'),
    async revokeMessage(message) {
      return requireSession(context).chat.revokeMessage(models.recordOf(message));
    },
    async deleteMessage(messages) {
      return requireSession(context).chat.deleteMessage(messages.map(models.recordOf));
    },
    async getMessageList() {
      const conversationID = openID();
      const before = timelines.get(conversationID)?.cursor;
      const isSamePage = () => timelines.get(conversationID)?.cursor === before;
      if (conversationID) await loadOlder(conversationID, isSamePage);
    },
    async clearHistoryMessage(conversationID) {
      const newest = timelines.newestSequence(conversationID);
      return requireSession(context).chat.clearHistoryMessage(conversationID, newest);
    },
    async convertVoiceToText(message, language) {
      const { chat } = requireSession(context);
      const record = models.recordOf(message);
      return (await chat.convertVoiceToText({ message: record, language })).data.result;
    },
    async downloadMergedMessages(message) {
      return requireSession(context).chat.downloadMergerMessage(models.recordOf(message));
    },
  };
}

function readRecord(text: string): object {
  try {
    const value: unknown = JSON.parse(text);
    return value instanceof Object && !Array.isArray(value) ? value : {};
  } catch {
    return {};
  }
}
