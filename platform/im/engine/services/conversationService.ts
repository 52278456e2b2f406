import { latestOnly } from '@/foundation/flow/latestOnly';
import { createBatcher } from '@/foundation/flow/createBatcher';
import { delay } from '@/foundation/flow/withTimeout';
import { ChatError } from '@/platform/im/client/chatError';
import { StoreName, TYPES } from '@/platform/im/constants';
import type { ConversationService } from '@/platform/im/engine/engine.types';
import { requireSession, type EngineContext } from '@/platform/im/engine/engineContext';
import type { Conversation, ChatConversation } from '@/platform/im/models/conversations';
import type { OwnChatService } from './chatService';

/** While messages pour in, the service hears this often that they are read. */
const READ_PAUSE = 300;
/** By then a new line has told of all that it knows to be missed. */
const TOLD_MS = 1000;

export interface OwnConversationService extends ConversationService {
  /** Tells the service that the open conversation has been read, when there is something to tell. */
  readOpen(): void;
  /** The user looks at the end of this conversation from now on, or at none. */
  readSeen(conversationID: string): void;
  /** The user looks at the open conversation again. */
  returnToOpen(): void;
  /** On a new line, for messages that nobody tells of. */
  catchUpOpen(): Promise<void>;
}

export function createConversationService(
  context: EngineContext,
  chatService: OwnChatService,
  model: (conversation: Conversation) => ChatConversation,
  isSomebodyHere: () => boolean,
): OwnConversationService {
  const { store, conversations, timelines } = context;
  const switches = latestOnly();
  const openID = () => store.getData(StoreName.CONV, 'currentConversationID');

  const getConversationProfile = async (conversationID: string) => {
    const session = requireSession(context);
    const { data } = await session.chat.getConversationProfile(conversationID);
    if (context.session() !== session) throw new ChatError(-1, 'The session has ended');
    return data.conversation;
  };

  const show = (conversation: ChatConversation | undefined) => {
    const conversationID = conversation?.conversationID ?? '';
    const left = openID();
    if (left && left !== conversationID) timelines.close(left);
    const timeline = conversationID ? timelines.open(conversationID) : undefined;
    store.together(() => {
      store.set(StoreName.CONV, 'currentConversationID', conversationID);
      store.set(StoreName.CONV, 'currentConversation', conversation);
      store.set(StoreName.CHAT, 'historyCursor', timeline?.cursor ?? '');
      store.set(StoreName.CHAT, 'isCompleted', timeline?.isCompleted ?? false);
      store.set(StoreName.CHAT, 'messageList', timeline?.messages ?? []);
      if (conversation?.type === TYPES.CONV_GROUP) return;
      // Else the mention list of a one-to-one chat would offer the members of the last group.
      store.set(StoreName.GRP, 'currentGroupID', '');
      store.set(StoreName.GRP, 'currentGroup', undefined);
      store.set(StoreName.GRP, 'currentGroupMemberList', []);
      store.set(StoreName.GRP, 'isCompleted', false);
    });
  };

  const reading = createBatcher<readonly [conversationID: string, newest: number]>((read) => {
    const chat = context.session()?.chat;
    for (const [conversationID, newest] of new Map(read)) {
      // Without a line only what is in memory can have been read.
      if (chat?.isReady() === false && !newest) continue;
      // A failure needs nothing here: the service's count comes again with the next change or login.
      chat
        ?.setMessageRead({ conversationID, newest, waits: true })
        .catch((error: unknown) => console.warn('[IM] not marked as read', conversationID, error));
    }
  }, READ_PAUSE);
  /** Up to what is known now: whoever leaves at once hasn't read the next message. */
  const markRead = (conversationID: string) => {
    const listed = conversations.get(conversationID)?.lastMessage?.lastSequence ?? 0;
    const newest = Math.max(timelines.newestSequence(conversationID) ?? 0, listed);
    reading.add([[conversationID, newest]]);
  };
  let seenID = '';
  const readOpen = () => {
    const conversationID = conversations.takeRead();
    if (conversationID) markRead(conversationID);
  };

  const showNewest = (conversationID: string) =>
    chatService.align(conversationID).then(readOpen, (error: unknown) => {
      // It is open all the same, with what is in memory; what is missing comes later, or when the line is back.
      console.warn('[IM] newest page not read', conversationID, error);
      const session = context.session();
      if (session?.chat.isReady()) session.refreshLater();
    });

  return {
    readOpen,
    readSeen(conversationID) {
      const listed = conversations.get(seenID)?.lastMessage?.lastSequence ?? Infinity;
      // The list hears later of a message that its reader leaves behind, in a crowd by a second.
      const isNews = (timelines.newestSequence(seenID) ?? 0) > listed;
      // Before it, missed ones may still be to come.
      if (isNews && timelines.newest(seenID, 1) && isSomebodyHere()) markRead(seenID);
      seenID = conversationID;
      readOpen();
    },
    returnToOpen() {
      readOpen();
      if (openID()) void showNewest(openID());
    },
    async catchUpOpen() {
      await delay(TOLD_MS);
      const chat = context.session()?.chat;
      if (!chat?.isReady() || !openID()) return;
      const choice = await chat.getAllReceiveMessageOpt().catch(() => undefined);
      // Whoever wants no messages gets them only by looking at the chat.
      const isQuiet = choice?.data === TYPES.V2TIM_NOT_RECEIVE_MESSAGE;
      if (openID() && !isQuiet) await showNewest(openID());
    },
    async switchConversation(conversationID, kept) {
      const isLatest = switches.begin();
      if (!conversationID) {
        show(undefined);
        return undefined;
      }
      const { chat } = requireSession(context);
      const listed = conversations.get(conversationID);
      const known = listed ?? (chat.isReady() ? undefined : kept);
      const conversation = known ?? model(await getConversationProfile(conversationID));
      if (!isLatest()) return conversation;
      show(conversation);
      // Of a listed one, the list knows when it has been read.
      if (!listed && conversation === kept && kept.unreadCount > 0) markRead(conversationID);
      readOpen();
      const markType = TYPES.CONV_MARK_TYPE_UNREAD;
      // Whoever opens a chat that they had marked as unread is done with it.
      if (conversation.markList.includes(markType)) {
        chat
          .markConversation({ conversationIDList: [conversationID], markType, enableMark: false })
          .catch((error: unknown) => console.warn('[IM] unread mark stays', conversationID, error));
      }
      await showNewest(conversationID);
      return conversations.get(conversationID) ?? conversation;
    },
    async getConversationProfile(conversationID) {
      const conversation = await getConversationProfile(conversationID);
      conversations.put([conversation]);
      return conversations.get(conversationID) ?? model(conversation);
    },
    async getConversationList() {
      const session = requireSession(context);
      const { data } = await session.chat.getConversationList();
      if (context.session() === session) conversations.replaceAll(data.conversationList);
      return store.getData(StoreName.CONV, 'conversationList');
    },
    async setConversationDraft({ conversationID, draftText }) {
      const known = conversations.get(conversationID);
      conversations.setDraft(known ?? (await getConversationProfile(conversationID)), draftText);
    },
    muteConversation: async (request) => requireSession(context).chat.setMessageRemindType(request),
    pinConversation: async (request) => requireSession(context).chat.pinConversation(request),
    async deleteConversation(conversationID, newest) {
      // What the user has just written there may not have come to its row yet.
      const since = (timelines.get(conversationID)?.messages ?? []).filter(
        ({ sequence = 0 }) => sequence > (newest || Infinity),
      );
      const others = since.findIndex(({ flow }) => flow === 'in');
      const own = since.slice(0, others < 0 ? undefined : others).at(-1)?.sequence;
      return requireSession(context).chat.deleteConversation(conversationID, own ?? newest);
    },
  };
}
