import { singleFlight } from '@/foundation/flow/singleFlight';
import type { IMChat } from '@/platform/im/client/chat.types';
import { createChatEventHandlers } from './chatEventHandlers';
import { EVENT, StoreName, TYPES } from '@/platform/im/constants';
import { createConversationBook } from './conversationBook';
import { peerOf } from '@/platform/im/conversationIds';
import type { Conversation } from '@/platform/im/models/conversations';
import { createConversationModels, isQuiet } from './conversationModel';
import type { ChatEngine, EngineLogin } from './engine.types';
import type { EngineContext, EngineSession } from './engineContext';
import { createMessageModels } from './messageModel';
import { createChatService } from '@/platform/im/engine/services/chatService';
import { createConversationService } from '@/platform/im/engine/services/conversationService';
import { createGroupService } from '@/platform/im/engine/services/groupService';
import { createTranslateService } from '@/platform/im/engine/services/translateService';
import { createUserService } from '@/platform/im/engine/services/userService';
import { createEngineStore } from './store';
import { createTimelines } from './timelines';

/** What the service refuses on a standing line is asked for again after this pause, which doubles up to the longest. */
const FIRST_RETRY_MS = 3000;
const LONGEST_RETRY_MS = 60_000;

export interface ChatSession {
  chat: IMChat;
  /** Resolves once signed in, however long the line takes; rejects when the credentials are refused. */
  ready: Promise<void>;
  close(): Promise<void>;
}
export type OpenChat = (credentials: EngineLogin) => ChatSession;

/** For a chat object that the caller brings, and closes itself, there is only the object. */
type Line = Pick<ChatSession, 'chat'> & Partial<ChatSession>;

interface OwnSession extends EngineSession {
  line: Line;
  /** Loads missing data into the stores, if there is a connection. */
  refresh(): Promise<void>;
  detach(): void;
}

/** The device and the build, as far as the engine depends on them. */
export interface EngineEnvironment {
  /** Whether the app is on screen: then new messages in the open conversation count as read. */
  isSomebodyHere(): boolean;
  onReturn(listener: () => void): void;
  /** The picture of a sticker. */
  stickerUrl(data: string): string;
  /** Whether a file of a message may be loaded: its sender has chosen the address. */
  isOwnFile(url: string): boolean;
}

/** The chat engine: stores that screens read, and services that they call. */
export function createEngine(openChat: OpenChat, surroundings: EngineEnvironment) {
  let current: OwnSession | undefined;
  const translate = createTranslateService();
  const { t } = translate;
  const getMyUserID = () => current?.chat.getMyUserID() ?? '';

  const models = createMessageModels(
    {
      revoke: (message) => chatService.revokeMessage(message),
      remove: (message) => chatService.deleteMessage([message]),
      resend: (message) => chatService.resendMessage(message),
    },
    getMyUserID,
    t,
    surroundings,
  );
  const conversationModel = createConversationModels(
    {
      pin: ({ conversationID, isPinned }) =>
        conversationService.pinConversation({ conversationID, isPinned: !isPinned }),
      mute: (conversation) => {
        const peer = peerOf(conversation.conversationID);
        return conversationService.muteConversation({
          messageRemindType: isQuiet(conversation.messageRemindType)
            ? TYPES.MSG_REMIND_ACPT_AND_NOTE
            : TYPES.MSG_REMIND_ACPT_NOT_NOTE,
          ...(conversation.type === TYPES.CONV_GROUP ? { groupID: peer } : { userIDList: [peer] }),
        });
      },
      remove: ({ conversationID, lastMessage }) =>
        conversationService.deleteConversation(conversationID, lastMessage?.lastSequence ?? -1),
    },
    getMyUserID,
    t,
  );
  const openID = () => store.getData(StoreName.CONV, 'currentConversationID');
  const timelines = createTimelines(models, openID);
  const store = createEngineStore({
    conversation: conversationModel,
    message: models.of,
    messageByID: (ID) => timelines.get(openID())?.byID.get(ID),
    messages(records) {
      const timeline = timelines.get(openID());
      if (!timeline) return records.map(models.of);
      timelines.adopt(timeline, records);
      return timeline.messages;
    },
  });
  // A chat whose newest messages are still to come has been read by nobody.
  const isOpenSeen = ({ lastMessage }: Conversation) => {
    const isAllHere = (timelines.newestSequence(openID()) ?? 0) >= (lastMessage?.lastSequence ?? 0);
    const isToCome = !timelines.newest(openID(), 1) && (current?.chat.isReady() || !isAllHere);
    const isInView = store.getData(StoreName.CONV, 'seenConversationID') === openID();
    return surroundings.isSomebodyHere() && isInView && !isToCome;
  };
  const conversations = createConversationBook(store, conversationModel, isOpenSeen);
  const context: EngineContext = {
    store,
    t,
    models,
    timelines,
    conversations,
    session: () => current,
  };
  const chatService = createChatService(context);
  const conversationService = createConversationService(
    context,
    chatService,
    conversationModel,
    surroundings.isSomebodyHere,
  );
  const groupService = createGroupService(context);
  const userService = createUserService(context);
  const eventHandlers = createChatEventHandlers(context, {
    chatService,
    conversationService,
    groupService,
  });

  translate.subscribe(() => conversations.refresh());
  surroundings.onReturn(conversationService.returnToOpen);
  store.watch(StoreName.CONV, { seenConversationID: conversationService.readSeen });
  const begin = (line: Line): OwnSession => {
    const { chat } = line;
    let isLoaded = false;
    const knownLists = new Set<string>();
    let retry: ReturnType<typeof setTimeout> | undefined;
    let retryMs = FIRST_RETRY_MS;
    const endPause = () => {
      clearTimeout(retry);
      retry = undefined;
    };
    const refreshLater = () => {
      // A try may be refused more than once: its lists, then the open chat.
      if (retry) return;
      retry = setTimeout(() => {
        endPause();
        void refresh();
      }, retryMs);
      retryMs = Math.min(retryMs * 2, LONGEST_RETRY_MS);
    };
    const refresh = singleFlight(async () => {
      endPause();
      if (!chat.isReady()) return;
      try {
        // A new line meanwhile, which tells nothing of what came before it, asks for all of them again.
        do {
          const isReadAnew = !isLoaded;
          if (!isLoaded) isLoaded = await eventHandlers.readAll(session, knownLists);
          const conversationID = openID();
          const timeline = timelines.get(conversationID);
          const mayLack = timeline?.cursor === undefined || timeline.gapAfter !== undefined;
          if (timeline && (isReadAnew || mayLack)) await chatService.align(conversationID);
        } while (!isLoaded && current === session);
        // Also where somebody else has read its messages meanwhile.
        conversationService.readOpen();
        retryMs = FIRST_RETRY_MS;
      } catch (error) {
        if (current !== session) return;
        console.warn('[IM] lists not complete yet', error);
        // If the connection broke meanwhile, this runs again once it is back.
        if (!chat.isReady()) return;
        refreshLater();
        // A refused list keeps nobody from the messages of the open chat.
        if (!isLoaded) conversationService.returnToOpen();
      }
    });
    const onReady = () => {
      // The first time, and after too long an absence, everything is read anyway.
      if (isLoaded) void conversationService.catchUpOpen();
      else knownLists.clear();
      void refresh();
    };
    const onGap = () => {
      isLoaded = false;
      knownLists.clear();
      timelines.forgetAllBut(openID());
      timelines.markGap(openID());
      const groupID = store.getData(StoreName.GRP, 'currentGroupID');
      Promise.all([
        groupService.switchGroup(groupID),
        groupService.refreshMembers(groupID, []),
      ]).catch((error: unknown) => console.warn('[IM] group not read again', error));
      void refresh();
    };
    const unfollow = eventHandlers.follow(chat);
    chat.on(EVENT.SDK_READY, onReady);
    chat.on(EVENT.HISTORY_GAP, onGap);
    const detach = () => {
      endPause();
      unfollow();
      chat.off(EVENT.SDK_READY, onReady);
      chat.off(EVENT.HISTORY_GAP, onGap);
    };
    const session: OwnSession = { chat, line, detach, refresh, refreshLater };
    current = session;
    return session;
  };

  const end = async () => {
    const ended = current;
    current = undefined;
    ended?.detach();
    timelines.forgetAllBut('');
    conversations.clear();
    store.reset();
    await ended?.line.close?.();
  };

  const engine: ChatEngine = {
    async login(credentials) {
      const { chat, userID } = credentials;
      let session = current;
      if (!session || (chat ? session.chat !== chat : getMyUserID() !== userID)) {
        // Without a wait between the two, an overlapping login finds this one and joins it.
        const ended = end();
        session = begin(chat ? { chat } : openChat(credentials));
        await ended;
      }
      try {
        await session.line.ready;
      } catch (error) {
        if (current === session) await end();
        throw error;
      }
      await session.refresh();
    },
    destroy: () => end(),
    getContext: () => (current ? { chat: current.chat } : {}),
    getMyUserID,
  };

  return Object.assign(engine, {
    TYPES,
    EVENT,
    store,
    chatService,
    conversationService,
    groupService,
    userService,
    translateService: translate,
  });
}
