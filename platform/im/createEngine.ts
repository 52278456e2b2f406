/*
 * Joins one account's chat object to the stores that screens read. The stores, timelines and
 * services are built once and share one context, while the session in `current` changes with the
 * account. A login opens a line or adopts a given one, listens to its events, waits for the
 * sign-in and then fills the stores; later events reach the same stores through the services and
 * the conversation book. Work that outlasts a wait compares its session with `current` before it
 * writes or tears down. Ending a session detaches its listeners and empties the stores before its
 * line is closed.
 */
import { singleFlight } from '@/foundation/flow/singleFlight';
import type { IMChat, IMChatEvent, IMChatEvents } from './chat.types';
import { EVENT, StoreName, TYPES } from './constants';
import { createConversationBook } from './conversationBook';
import { createConversationModels, peerOf } from './conversationModel';
import type { ChatEngine, EngineLogin } from './engine.types';
import type { EngineContext, EngineSession } from './engineContext';
import { createMessageModels } from './messageModel';
import type { Conversation, IMMessage } from './models';
import { createChatService } from './services/chatService';
import { createConversationService } from './services/conversationService';
import { createGroupService } from './services/groupService';
import { createTranslateService } from './services/translateService';
import { createUserService } from './services/userService';
import { createEngineStore } from './store';
import { createTimelines } from './timelines';

export interface ChatSession {
  chat: IMChat;
  /** Resolves once signed in, however long the line takes; rejects when the credentials are refused. */
  ready: Promise<void>;
  close(): Promise<void>;
}
/**
 * Returns at once and not with a promise, because `login` has to make the new session current
 * before its first wait.
 */
export type OpenChat = (credentials: EngineLogin) => ChatSession;

/** A line that somebody else has opened has only its chat object here: they also close it. */
type Line = Pick<ChatSession, 'chat'> & Partial<ChatSession>;

/**
 * What `begin` makes of a line. The object's identity matters: late answers compare it with
 * `current` to learn whether they are still wanted.
 */
interface OwnSession extends EngineSession {
  line: Line;
  /** Reads what is missing in the stores, when the line stands. */
  refresh(): Promise<void>;
  detach(): void;
}

/**
 * Every type but AcceptAndNotify counts, so a conversation set to Discard is muted too, and the
 * `mute` action turns it back to AcceptAndNotify.
 */
const isMuted = (conversation: Conversation) =>
  conversation.messageRemindType !== TYPES.MSG_REMIND_ACPT_AND_NOTE;

/** Whether somebody looks at the screen: what arrives meanwhile in the open conversation is read. */
export interface Attention {
  isHere(): boolean;
  onReturn(listener: () => void): void;
}

/** One account's chats: the stores that screens read, the services that they call. */
export function createEngine(openChat: OpenChat, attention: Attention) {
  let current: OwnSession | undefined;
  const translate = createTranslateService();
  const { t } = translate;
  const getMyUserID = () => current?.chat.getMyUserID() ?? '';

  // The actions name `store` and `chatService`, which are declared further down. That works
  // because they are looked up when an action runs, so none may run while the engine is still
  // being built.
  const models = createMessageModels(
    {
      quote: (message) => store.set(StoreName.CHAT, 'quoteMessage', { message, type: 'quote' }),
      revoke: (message) => chatService.revokeMessage(message),
      remove: (message) => chatService.deleteMessage([message]),
      resend: (message) => chatService.resendMessage(message),
    },
    t,
  );
  const conversationModel = createConversationModels(
    {
      pin: ({ conversationID, isPinned }) =>
        conversationService.pinConversation({ conversationID, isPinned: !isPinned }),
      mute: (conversation) => {
        const peer = peerOf(conversation.conversationID);
        return conversationService.muteConversation({
          messageRemindType: isMuted(conversation)
            ? TYPES.MSG_REMIND_ACPT_AND_NOTE
            : TYPES.MSG_REMIND_ACPT_NOT_NOTE,
          ...(conversation.type === TYPES.CONV_GROUP ? { groupID: peer } : { userIDList: [peer] }),
        });
      },
      remove: ({ conversationID }) => conversationService.deleteConversation(conversationID),
    },
    getMyUserID,
    t,
  );
  const timelines = createTimelines(models);
  const openID = () => store.getData(StoreName.CONV, 'currentConversationID');
  const store = createEngineStore({
    conversation: conversationModel,
    messageByID: (ID) => timelines.get(openID())?.byID.get(ID),
    // With a timeline for the open conversation, the records are adopted into it and its own list
    // is returned, so that events find the same messages by ID later. Without one, the records are
    // just turned into models.
    messages(records) {
      const timeline = timelines.get(openID());
      if (!timeline) return records.map(models.of);
      timelines.adopt(timeline, records);
      return timeline.messages;
    },
  });
  const conversations = createConversationBook(store, conversationModel, attention.isHere);
  const context: EngineContext = {
    store,
    t,
    models,
    timelines,
    conversations,
    // A function and not a value, since the context is built once while `current` changes with
    // each session.
    session: () => current,
  };
  const chatService = createChatService(context);
  const conversationService = createConversationService(context, chatService, conversationModel);
  const groupService = createGroupService(context);
  const userService = createUserService(context);

  translate.subscribe(() => conversations.refresh());
  attention.onReturn(() => conversationService.readOpen());
  store.watch(StoreName.CHAT, {
    messageSource(source) {
      // A source that belongs to another conversation than the open one is ignored.
      if (!source || source.conversationID !== openID()) return;
      chatService
        .locate(source)
        .catch((error: unknown) => console.warn('[IM] far message not reached', source.ID, error));
    },
  });

  /** Fills the stores; each part shows as soon as it is there. */
  const load = async (session: OwnSession) => {
    const { chat } = session;
    // The check comes after the wait: an answer that arrives when its session has ended is
    // dropped, and does not land in the stores of the next account.
    const put = async <T>(read: Promise<{ data: T }>, write: (data: T) => void) => {
      const { data } = await read;
      if (current === session) write(data);
    };
    // One failed read rejects the whole load, though the others still write what they get.
    // `isLoaded` then stays false, and the next refresh asks for all five again.
    await Promise.all([
      put(chat.getConversationList(), (data) => conversations.replaceAll(data.conversationList)),
      put(chat.getMyProfile(), (data) => store.set(StoreName.USER, 'userProfile', data)),
      put(chat.getFriendList(), (data) => store.set(StoreName.FRIEND, 'friendList', data)),
      put(chat.getBlacklist(), (data) => store.set(StoreName.FRIEND, 'blacklist', data)),
      put(chat.getFriendApplicationList(), showApplications),
    ]);
  };
  const showApplications = (
    data: IMChatEvents[typeof EVENT.FRIEND_APPLICATION_LIST_UPDATED]['data'],
  ) =>
    store.together(() => {
      store.set(StoreName.FRIEND, 'friendApplicationList', data.friendApplicationList);
      store.set(StoreName.FRIEND, 'friendApplicationUnreadCount', data.unreadCount);
    });

  /** Hears everything that the chat object reports, until the session ends. */
  const attach = (chat: IMChat) => {
    const ends: (() => void)[] = [];
    // Keeps the undoing of each registration with the very listener that `off` needs. `detach`
    // walks the list when it is called, so it also covers what `begin` registers afterwards.
    const hear = <E extends IMChatEvent>(event: E, listener: (event: IMChatEvents[E]) => void) => {
      chat.on(event, listener);
      ends.push(() => chat.off(event, listener));
    };
    // What the service has not stored, such as call signals, belongs in no list.
    hear(EVENT.MESSAGE_RECEIVED, ({ data }) =>
      chatService.show(data.filter((message) => message.sequence !== undefined)),
    );
    hear(EVENT.MESSAGE_CHANGED, ({ data }) => chatService.show(data));
    hear(EVENT.MESSAGE_REVOKED, ({ data }) =>
      chatService.show(
        data.flatMap(({ conversationID, ID, revoker }) => {
          // A message that no timeline holds has nothing to change here and is skipped; a known
          // one is shown again from its record, marked as revoked.
          const known = timelines.get(conversationID)?.byID.get(ID);
          return known ? { ...models.recordOf(known), isRevoked: true, revoker } : [];
        }),
      ),
    );
    hear(EVENT.MESSAGE_READ_BY_PEER, ({ data }) => {
      const messages = timelines.get(data.conversationID)?.messages ?? [];
      const newlyRead: IMMessage[] = [];
      // Walks from the newest message back and stops at the first own one already marked as read,
      // taking older ones as done. With own sequences 3 (read), 5 and 8 and a report up to 6, 8 is
      // passed over, 5 is marked and 3 ends the walk. A message without a sequence counts as
      // Infinity and is passed over.
      for (let at = messages.length - 1; at >= 0; at -= 1) {
        const message = messages[at];
        if (message?.flow !== 'out' || (message.sequence ?? Infinity) > data.sequence) continue;
        if (message.isPeerRead) break;
        newlyRead.push({ ...models.recordOf(message), isPeerRead: true });
      }
      chatService.show(newlyRead);
    });
    hear(EVENT.MESSAGE_DELETED, ({ data }) => {
      const timeline = timelines.get(data.conversationID);
      if (!timeline) return;
      // A report without IDs means all messages of the conversation. The keys are copied into an
      // array first, so that the removal does not walk the map that it changes.
      timelines.remove(timeline, data.IDs ?? [...timeline.byID.keys()]);
      chatService.publish(data.conversationID);
    });
    hear(EVENT.CONVERSATION_LIST_UPDATED, ({ data }) => {
      conversations.put(data);
      conversationService.readOpen();
    });
    hear(EVENT.CONVERSATION_DELETED, ({ data }) => data.forEach(conversations.remove));
    hear(EVENT.GROUP_LIST_UPDATED, ({ data }) => groupService.put(data));
    hear(EVENT.GROUP_MEMBER_UPDATED, ({ data }) => {
      if (store.getData(StoreName.GRP, 'currentGroupID') !== data.groupID) return;
      groupService
        .refreshMembers(data.groupID, data.userIDList)
        .catch((error: unknown) => console.warn('[IM] members not read again', error));
    });
    hear(EVENT.PROFILE_UPDATED, ({ data }) => {
      const mine = data.find((profile) => profile.userID === getMyUserID());
      if (mine) store.set(StoreName.USER, 'userProfile', mine);
    });
    hear(EVENT.FRIEND_LIST_UPDATED, ({ data }) => store.set(StoreName.FRIEND, 'friendList', data));
    hear(EVENT.FRIEND_APPLICATION_LIST_UPDATED, ({ data }) => showApplications(data));
    hear(EVENT.BLACKLIST_UPDATED, ({ data }) => store.set(StoreName.FRIEND, 'blacklist', data));
    return { hear, detach: () => ends.forEach((end) => end()) };
  };

  const begin = (line: Line): OwnSession => {
    const { chat } = line;
    const { hear, detach } = attach(chat);
    let isLoaded = false;
    const refresh = singleFlight(async () => {
      // Nothing can be read yet; SDK_READY calls again.
      if (!chat.isReady()) return;
      try {
        // Noted before `isLoaded` changes. After a full read the open timeline is aligned in any
        // case, otherwise only while it has no cursor.
        const isReadAnew = !isLoaded;
        if (!isLoaded) await load(session);
        isLoaded = true;
        const conversationID = openID();
        const timeline = timelines.get(conversationID);
        if (timeline && (isReadAnew || timeline.cursor === undefined)) {
          await chatService.align(conversationID);
        }
      } catch (error) {
        // The line broke meanwhile: its return brings the next try.
        if (current === session) console.warn('[IM] lists not complete yet', error);
      }
    });
    const session: OwnSession = { chat, line, detach, refresh };
    // Has to be set before a refresh runs, because `load` writes only for the session that is
    // current.
    current = session;
    hear(EVENT.SDK_READY, () => void refresh());
    // A refresh that finds `isLoaded` false reads the lists again and aligns the open
    // conversation, whose timeline is therefore the one kept.
    hear(EVENT.HISTORY_GAP, () => {
      isLoaded = false;
      timelines.forgetAllBut(openID());
      void refresh();
    });
    return session;
  };

  // Everything before the close runs without a wait, so `begin` can follow at once on emptied
  // stores. `current` goes first, so that answers still under way find their session gone.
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
      // A given chat object is compared by identity. Otherwise the user ID decides, so a second
      // login of the same user joins the running session.
      if (!session || (chat ? session.chat !== chat : getMyUserID() !== userID)) {
        // Without a wait between the two, an overlapping login finds this one and joins it.
        const ended = end();
        session = begin(chat ? { chat } : openChat(credentials));
        await ended;
      }
      try {
        // An adopted line has no `ready`, and the login goes straight on.
        await session.line.ready;
      } catch (error) {
        // Another login may have taken over during the wait; its session must not be ended for
        // this one's refusal.
        if (current === session) await end();
        throw error;
      }
      // Failed reads are caught and logged inside `refresh`, so they do not make the login fail.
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
