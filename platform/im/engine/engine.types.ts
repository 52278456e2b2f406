import type { ConversationType, RemindType, StoreName } from '@/platform/im/constants';
import type { Answer, GroupChange, IMChat, SendGuard } from '@/platform/im/client/chat.types';
import type { Conversation, ChatConversation } from '@/platform/im/models/conversations';
import type { Group, GroupMember } from '@/platform/im/models/groups';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import type { IMMessage } from '@/platform/im/models/messages';
import type { CustomPayload, FacePayload } from '@/platform/im/models/payloads';
import type { FriendRecord, FriendApplication, UserProfile } from '@/platform/im/models/people';
import type { SourceFile } from '@/platform/im/models/sourceFile';

export interface LocalMediaInfo {
  width?: number;
  height?: number;
  snapshotPath?: string;
}

/** A message to make visible in the open conversation: by its `sequence`, else by its `time`. */
export interface MessageSource {
  conversationID: string;
  ID: string;
  sequence?: number;
  time?: number;
}

/** The keys of each store, with the types of their values. */
export interface EngineStores {
  [StoreName.CONV]: {
    /** "" while no conversation is open. */
    currentConversationID: string;
    currentConversation: ChatConversation | undefined;
    /** Whose newest messages are before the user's eyes, "" if none. Only there, what comes counts as read. */
    seenConversationID: string;
    /** Pinned ones first, then by the time of the last message. */
    conversationList: ChatConversation[];
    /** False until the service has told all of them. */
    isConversationListRead: boolean;
  };
  [StoreName.CHAT]: {
    /** Of the open conversation, oldest first, without holes. */
    messageList: ChatMessage[];
    /** True when `messageList` reaches back to the beginning. */
    isCompleted: boolean;
    /** Changes with every older page; empty until the newest page is there. */
    historyCursor: string;
  };
  [StoreName.GRP]: {
    currentGroupID: string;
    currentGroup: Group | undefined;
    /** The members loaded so far. */
    currentGroupMemberList: GroupMember[];
    /** True when all members are loaded. */
    isCompleted: boolean;
  };
  [StoreName.USER]: { userProfile: UserProfile | undefined };
  [StoreName.FRIEND]: {
    friendList: FriendRecord[];
    /** False until the service has told who the friends are. */
    isFriendListRead: boolean;
    friendApplicationList: FriendApplication[];
    friendApplicationUnreadCount: number;
    blacklist: string[];
  };
  [StoreName.CUSTOM]: {
    /** By local address: the size of pictures and videos sent from here. */
    localImageAndVideoInfo: Map<string, LocalMediaInfo> | undefined;
  };
}
export type EngineStoreName = keyof EngineStores;

/** The types that may be written: plain records become models on the way in. */
export type StoreInput<
  S extends EngineStoreName,
  K extends keyof EngineStores[S],
> = EngineStores[S][K] extends ChatMessage[]
  ? readonly IMMessage[]
  : EngineStores[S][K] extends ChatConversation | undefined
    ? Conversation | undefined
    : EngineStores[S][K];

export type StoreWatchers<S extends EngineStoreName> = {
  [K in keyof EngineStores[S]]?: (value: EngineStores[S][K]) => void;
};

export interface EngineStore {
  getData<S extends EngineStoreName, K extends keyof EngineStores[S]>(
    store: S,
    key: K,
  ): EngineStores[S][K];
  update<S extends EngineStoreName, K extends keyof EngineStores[S]>(
    store: S,
    key: K,
    value: StoreInput<S, K>,
  ): void;
  /** Hands over the present values at once, then every new one. Gives back a function that ends it. */
  watch<S extends EngineStoreName>(store: S, watchers: StoreWatchers<S>): () => void;
  /** Ends a watch by the same functions. */
  unwatch<S extends EngineStoreName>(store: S, watchers: StoreWatchers<S>): void;
  /** A message of the open conversation, when it is loaded. */
  getMessageModel(messageID: string): ChatMessage | undefined;
  /** The model of a message that is in no list, such as one inside a forwarded history. */
  modelOf(message: IMMessage): ChatMessage;
  getConversationModel(conversationID: string): ChatConversation | undefined;
  /** The model of a conversation that the service has not listed, such as one stored on the device. */
  conversationOf(conversation: Conversation): ChatConversation;
}

/** A message to send. It goes to the open conversation unless `to` names another one. */
export interface SendRequest<P> {
  payload: P;
  to?: string;
  conversationType?: ConversationType;
  cloudCustomData?: string;
  /** Set for messages that must not be sent twice: the service keeps one message of each id. */
  ID?: string;
  /** The message that this one answers; it is quoted in it. */
  answers?: IMMessage;
  /**
   * The answered message in one line, for readers who haven't loaded it. Cards need it, as the engine can't read them.
   */
  answersAbstract?: string;
  /** The message shows at once, and is sent when this has resolved. If it rejects, the message is removed. */
  after?: Promise<unknown>;
}
type Sent = Promise<Answer<{ message: IMMessage }>>;

/** Every send shows in the open list at once and ends there as "success" or "fail". */
export interface ChatService {
  sendTextMessage(request: SendRequest<{ text: string }>): Sent;
  sendTextAtMessage(request: SendRequest<{ text: string; atUserList: readonly string[] }>): Sent;
  sendFaceMessage(request: SendRequest<FacePayload>): Sent;
  sendImageMessage(request: SendRequest<{ file: SourceFile }>): Sent;
  sendVideoMessage(request: SendRequest<{ file: SourceFile }>): Sent;
  sendFileMessage(request: SendRequest<{ file: SourceFile }>): Sent;
  sendAudioMessage(request: SendRequest<{ file: SourceFile; second?: number }>): Sent;
  sendCustomMessage(request: SendRequest<Partial<CustomPayload>>): Sent;
  /** Takes models and plain records. */
  resendMessage(message: IMMessage): Sent;
  deleteMessage(messages: readonly IMMessage[]): Promise<Answer>;
  revokeMessage(message: IMMessage): Promise<Answer<{ message: IMMessage }>>;
  /** Loads the next older page into the open list. */
  getMessageList(): Promise<void>;
  /** Reads the newest page, and all that was missed before it. */
  align(conversationID: string): Promise<void>;
  /** Loads older pages until the message is there, so that the list has no hole. */
  locate(source: MessageSource): Promise<void>;
  /** Puts messages where they belong in the lists that are in memory. */
  show(messages: readonly IMMessage[]): void;
  /** Puts what the device has kept into a conversation, until the service tells its newest messages. */
  restore(conversationID: string, kept: readonly IMMessage[]): void;
  /** The newest messages as the service has them; undefined where they are not in memory. */
  newest(conversationID: string, most: number): readonly IMMessage[] | undefined;
  /** Hears in which conversations messages have come, changed or gone, until the returned function ends it. */
  followChanges(listener: (conversationID: string) => void): () => void;
  /** Hears of own messages on their way, in whatever conversation, until the returned function ends it. */
  followSends(listener: (message: IMMessage) => void): () => void;
  clearHistoryMessage(conversationID: string): Promise<Answer>;
  /** Rejects with 2119 without an audio address and with 2118 when nothing was recognised. */
  convertVoiceToText(message: IMMessage, language?: string): Promise<string>;
  downloadMergedMessages(message: IMMessage): Promise<Answer<{ messageList: IMMessage[] }>>;
}

export interface ConversationService {
  /**
   * Opens a conversation: current at once, then its newest page, its unread count cleared. "" closes.
   * Works for a peer never written to and for a group that was left or dissolved. Without a line it shows
   * what the device has `kept` of one that is not in the list.
   */
  switchConversation(
    conversationID: string,
    kept?: ChatConversation,
  ): Promise<ChatConversation | undefined>;
  getConversationProfile(conversationID: string): Promise<ChatConversation>;
  /** Reads the whole list anew. */
  getConversationList(): Promise<ChatConversation[]>;
  /** Remembers a draft; an empty one for somebody new makes the conversation appear. */
  setConversationDraft(request: { conversationID: string; draftText: string }): Promise<void>;
  muteConversation(request: {
    messageRemindType: RemindType;
    groupID?: string;
    userIDList?: readonly string[];
  }): Promise<Answer>;
  pinConversation(request: { conversationID: string; isPinned: boolean }): Promise<Answer>;
  /** Messages after the `newest` one that its row showed stay, and the conversation with them. */
  deleteConversation(conversationID: string, newest?: number): Promise<Answer>;
}

/** As the chat object's calls of the same names; the group store follows. */
export interface GroupService extends Pick<
  IMChat,
  | 'getGroupProfile'
  | 'createGroup'
  | 'joinGroup'
  | 'quitGroup'
  | 'dismissGroup'
  | 'changeGroupOwner'
  | 'getGroupMemberProfile'
  | 'addGroupMember'
  | 'deleteGroupMember'
  | 'setGroupMemberRole'
  | 'setGroupMemberMuteTime'
  | 'setGroupMemberNameCard'
> {
  /** Makes it the current group; its profile is in the store on resolve. "" clears. */
  switchGroup(groupID: string): Promise<void>;
  updateGroupProfile(change: GroupChange): Promise<Answer<{ group: Group }>>;
  /** The next page of members joins the store's list; the answer holds all that are loaded. */
  getGroupMemberList(request: {
    groupID: string;
    /** All that are missing, at once, as a search needs them. */
    toTheEnd?: boolean;
  }): Promise<Answer<{ memberList: GroupMember[]; isCompleted: boolean }>>;
}

export interface UserService {
  /** My own profile. */
  getUserProfile(): Promise<Answer<{ userProfile: UserProfile }>>;
  /** Profiles by id, at most 200; unknown ids are left out. */
  getUserProfile(request: { userIDList: readonly string[] }): Promise<Answer<UserProfile[]>>;
}

export type LanguageTag = 'en-US' | 'zh-CN';
export type TextTables = Readonly<Record<string, Readonly<Record<string, string>>>>;

export interface TranslateService {
  /** Takes the text tables, once, before the first screen. */
  provideLanguages(languages: Readonly<Partial<Record<LanguageTag, TextTables>>>): void;
  /** Switches the language at once; previews and tips are worded anew. */
  useI18n(language: LanguageTag): void;
  /** "Chat.IMAGE" gives its text; a key without one gives itself. */
  t(key: string): string;
}

export interface EngineLogin {
  SDKAppID: number;
  userID: string;
  userSig: string;
  /** Checks every outgoing message. */
  guard?: SendGuard;
  /** A chat object that is signed in already; the engine then works with this one. */
  chat?: IMChat;
}

export interface LoginContext {
  chat?: IMChat;
  SDKAppID?: number;
  userID?: string;
  userSig?: string;
}

/** Everything the screens know of the chats of one signed-in account. */
export interface ChatEngine {
  /** Fills the stores. Adopts the given chat object; a second, overlapping call joins the first. */
  login(credentials: EngineLogin): Promise<void>;
  /** Ends the session and empties every store; answers that come later change nothing. */
  destroy(force?: boolean): Promise<void>;
  getContext(): LoginContext;
  /** "" while nobody is signed in. */
  getMyUserID(): string;
}

export interface LoginService {
  /** Signs in; without a line it resolves after a while, and the account signs in as soon as there is one. */
  login(credentials: EngineLogin): Promise<void>;
  logout(): Promise<void>;
  /** Safe at any time. */
  getContext(): LoginContext;
}
