import type {
  AllowType,
  ConversationType,
  EVENT,
  FriendApplicationType,
  GroupRole,
  GroupType,
  GroupInviteOption,
  GroupJoinOption,
  JoinStatus,
  KickType,
  NetState,
  ReceiveOption,
  RemindType,
  TYPES,
} from '@/platform/im/constants';
import type { Conversation } from '@/platform/im/models/conversations';
import type { Group, GroupApplication, GroupMember } from '@/platform/im/models/groups';
import type { IMMessage } from '@/platform/im/models/messages';
import type { CustomPayload, FacePayload, LocationPayload } from '@/platform/im/models/payloads';
import type {
  FriendRecord,
  FriendApplication,
  FriendCheck,
  ProfileCustomField,
  UserProfile,
} from '@/platform/im/models/people';
import type { SourceFile } from '@/platform/im/models/sourceFile';

/** The chat service's answer. A refusal rejects with a `ChatError` instead. */
export interface Answer<T = undefined> {
  code: 0;
  data: T;
}

/** The data of each event. */
export interface IMChatEvents {
  [EVENT.SDK_READY]: { name: string };
  [EVENT.SDK_NOT_READY]: { name: string };
  [EVENT.NET_STATE_CHANGE]: { data: { state: NetState } };
  [EVENT.KICKED_OUT]: { data: { type: KickType } };
  /** New messages in their order, of every conversation; group notices and call signals too. */
  [EVENT.MESSAGE_RECEIVED]: { data: IMMessage[] };
  /** Messages as they stand now: one's own on their way, sent or failed, and others that changed. */
  [EVENT.MESSAGE_CHANGED]: { data: IMMessage[] };
  [EVENT.MESSAGE_REVOKED]: { data: { conversationID: string; ID: string; revoker: string }[] };
  /** Deleted for this account; without `IDs` the whole history is gone. */
  /** Without `IDs` the whole history, or what is in it up to a sequence. */
  [EVENT.MESSAGE_DELETED]: { data: { conversationID: string; IDs?: string[]; upTo?: number } };
  /** The peer has read everything up to this sequence. */
  [EVENT.MESSAGE_READ_BY_PEER]: { data: { conversationID: string; sequence: number } };
  /** The conversations that changed, complete. */
  [EVENT.CONVERSATION_LIST_UPDATED]: { data: Conversation[] };
  [EVENT.CONVERSATION_DELETED]: { data: string[] };
  /** The groups that changed, complete. */
  [EVENT.GROUP_LIST_UPDATED]: { data: Group[] };
  [EVENT.GROUP_MEMBER_UPDATED]: { data: { groupID: string; userIDList: string[] } };
  /** The signed-in user's own profile. */
  [EVENT.PROFILE_UPDATED]: { data: UserProfile[] };
  [EVENT.FRIEND_LIST_UPDATED]: { data: FriendRecord[] };
  [EVENT.FRIEND_APPLICATION_LIST_UPDATED]: { data: FriendApplicationList };
  [EVENT.BLACKLIST_UPDATED]: { data: string[] };
  /** This device was offline for too long to get every change: what is in memory must be read again. */
  [EVENT.HISTORY_GAP]: { name: string };
}
export type IMChatEvent = keyof IMChatEvents;

export interface FriendApplicationList {
  friendApplicationList: FriendApplication[];
  unreadCount: number;
}

/** The receiver and the content of a new message. */
export interface Draft<P> {
  /** A user id or a group id, without "C2C" or "GROUP". */
  to: string;
  conversationType: ConversationType;
  payload: P;
  cloudCustomData?: string;
  /** Random when left out. */
  ID?: string;
}

export interface MergerSource {
  messageList: readonly IMMessage[];
  title: string;
  abstractList: readonly string[];
  compatibleText: string;
}

export interface MessagePage {
  /** Oldest first. */
  messageList: IMMessage[];
  /** Asks for the next older page; empty at the beginning of the history. */
  nextReqMessageID: string;
  isCompleted: boolean;
}

export interface NewGroup {
  name: string;
  type: GroupType;
  groupID?: string;
  avatar?: string;
  introduction?: string;
  joinOption?: GroupJoinOption;
  inviteOption?: GroupInviteOption;
  memberList?: readonly { userID: string }[];
}

export interface GroupChange {
  groupID: string;
  name?: string;
  avatar?: string;
  introduction?: string;
  notification?: string;
  joinOption?: GroupJoinOption;
  inviteOption?: GroupInviteOption;
}

export interface AddedMembers {
  successUserIDList: string[];
  failureUserIDList: string[];
  existedUserIDList: string[];
  overLimitUserIDList: string[];
  /** `result` 3: waits for approval. */
  memberList: { userID: string; result: number }[];
}

export interface CloudSearch {
  conversationID?: string;
  keywordList: readonly string[];
  keywordListMatchType?: 'or' | 'and';
  /** "0" or none for the first page, then the one of the answer. */
  cursor?: string;
}

export interface CloudSearchResult {
  /** Known with the last page. */
  totalCount?: number;
  /** Missing after the last page. */
  cursor?: string;
  searchResultList: {
    conversationID: string;
    messageCount: number;
    messageList: IMMessage[];
  }[];
}

/** The app’s own checks of every outgoing message. */
export interface SendGuard {
  /** Throws for a message that must not leave; the service then never hears of it. */
  check(chat: IMChat, message: IMMessage): Promise<void>;
  /** Called with the error of every message that was not sent, by a check or by the service. */
  onFailed(error: unknown): void;
  /** Runs the whole way of a message, from its checks to the service's answer. */
  around<T>(sending: () => Promise<T>): Promise<T>;
}

/** The signed-in account's line to the chat service. One object lives from a login to its end. */
export interface IMChat {
  /** True while the account is signed in and the line stands. */
  isReady(): boolean;
  getMyUserID(): string;
  on<E extends IMChatEvent>(event: E, listener: (event: IMChatEvents[E]) => void): void;
  off<E extends IMChatEvent>(event: E, listener: (event: IMChatEvents[E]) => void): void;

  // Making a message sends nothing; it has its `ID` at once.
  createTextMessage(draft: Draft<{ text: string }>): IMMessage<typeof TYPES.MSG_TEXT>;
  createTextAtMessage(
    draft: Draft<{ text: string; atUserList: readonly string[] }>,
  ): IMMessage<typeof TYPES.MSG_TEXT>;
  createFaceMessage(draft: Draft<FacePayload>): IMMessage<typeof TYPES.MSG_FACE>;
  createImageMessage(draft: Draft<{ file: SourceFile }>): IMMessage<typeof TYPES.MSG_IMAGE>;
  createVideoMessage(draft: Draft<{ file: SourceFile }>): IMMessage<typeof TYPES.MSG_VIDEO>;
  createAudioMessage(
    draft: Draft<{ file: SourceFile; second?: number }>,
  ): IMMessage<typeof TYPES.MSG_AUDIO>;
  createFileMessage(draft: Draft<{ file: SourceFile }>): IMMessage<typeof TYPES.MSG_FILE>;
  createLocationMessage(draft: Draft<LocationPayload>): IMMessage<typeof TYPES.MSG_LOCATION>;
  createCustomMessage(draft: Draft<Partial<CustomPayload>>): IMMessage<typeof TYPES.MSG_CUSTOM>;
  /** A copy of a received or sent message for somebody else; throws for one that can't be copied. */
  createForwardMessage(draft: Draft<IMMessage>): IMMessage;
  /** Several messages as one that opens into all of them. */
  createMergerMessage(draft: Draft<MergerSource>): IMMessage<typeof TYPES.MSG_MERGER>;

  /** Resolves once the service has it; rejects with a code when refused. Offline it waits, for a while. */
  sendMessage(message: IMMessage): Promise<Answer<{ message: IMMessage }>>;
  /** Sends a failed message again under its own id, so that it can never arrive twice. */
  resendMessage(message: IMMessage): Promise<Answer<{ message: IMMessage }>>;
  revokeMessage(message: IMMessage): Promise<Answer<{ message: IMMessage }>>;
  /** Deletes them for this account only. */
  deleteMessage(messages: readonly IMMessage[]): Promise<Answer>;
  /** One page of history; changes nothing in the engine's stores. */
  getMessageList(request: {
    conversationID: string;
    nextReqMessageID?: string;
    count?: number;
  }): Promise<Answer<MessagePage>>;
  searchCloudMessages(request: CloudSearch): Promise<Answer<CloudSearchResult>>;
  /** The messages inside a merged history. */
  downloadMergerMessage(message: IMMessage): Promise<Answer<{ messageList: IMMessage[] }>>;
  convertVoiceToText(request: {
    message: IMMessage;
    language?: string;
  }): Promise<Answer<{ result: string }>>;

  getConversationList(): Promise<Answer<{ conversationList: Conversation[] }>>;
  /** Also for a peer never written to; rejects with -100003 for somebody unknown. */
  getConversationProfile(conversationID: string): Promise<Answer<{ conversation: Conversation }>>;
  /**
   * Clears the unread count here and tells the peer. What has come after the `newest` message that was read stays
   * unread. What `waits` is told also a day later.
   */
  setMessageRead(request: {
    conversationID: string;
    newest?: number;
    waits?: boolean;
  }): Promise<Answer>;
  markConversation(request: {
    conversationIDList: readonly string[];
    markType: string;
    enableMark: boolean;
  }): Promise<Answer>;
  pinConversation(request: { conversationID: string; isPinned: boolean }): Promise<Answer>;
  /** Removes it from the list with this account's view of its history, up to the `newest` message that was there. */
  deleteConversation(conversationID: string, newest?: number): Promise<Answer>;
  clearHistoryMessage(conversationID: string, newest?: number): Promise<Answer>;
  setMessageRemindType(request: {
    messageRemindType: RemindType;
    groupID?: string;
    userIDList?: readonly string[];
  }): Promise<Answer>;
  getAllReceiveMessageOpt(): Promise<Answer<ReceiveOption>>;
  /** Sets whether this account gets messages, silent ones or none, at all times or in a daily span. */
  setAllReceiveMessageOpt(
    opt: ReceiveOption,
    startHour?: number,
    startMinute?: number,
    startSecond?: number,
    duration?: number,
  ): Promise<Answer>;
  /** Sets the push address of this device; "" for none. Waits for a connection. */
  setPushToken(token: string): Promise<Answer>;

  /** At most 200 ids; unknown ones are left out of the answer. */
  getUserProfile(request: { userIDList: readonly string[] }): Promise<Answer<UserProfile[]>>;
  getMyProfile(): Promise<Answer<UserProfile>>;
  /** Changes only the fields given. */
  updateMyProfile(change: {
    nick?: string;
    avatar?: string;
    selfSignature?: string;
    allowType?: AllowType;
    profileCustomField?: readonly ProfileCustomField[];
  }): Promise<Answer<UserProfile>>;

  getFriendList(): Promise<Answer<FriendRecord[]>>;
  getFriendProfile(request: { userIDList: readonly string[] }): Promise<Answer<FriendRecord[]>>;
  checkFriend(request: {
    userIDList: readonly string[];
    type: string;
  }): Promise<Answer<{ successUserIDList: FriendCheck[]; failureUserIDList: FriendCheck[] }>>;
  updateFriend(request: { userID: string; remark: string }): Promise<Answer<FriendRecord>>;
  deleteFriend(request: { userIDList: readonly string[]; type: string }): Promise<Answer>;
  getFriendApplicationList(): Promise<Answer<FriendApplicationList>>;
  setFriendApplicationRead(): Promise<Answer>;
  acceptFriendApplication(request: {
    userID: string;
    type: string;
    remark?: string;
  }): Promise<Answer>;
  refuseFriendApplication(request: { userID: string }): Promise<Answer>;
  deleteFriendApplication(request: {
    userID: string;
    type: FriendApplicationType;
  }): Promise<Answer>;
  getBlacklist(): Promise<Answer<string[]>>;
  addToBlacklist(request: { userIDList: readonly string[] }): Promise<Answer<string[]>>;
  removeFromBlacklist(request: { userIDList: readonly string[] }): Promise<Answer<string[]>>;

  getGroupList(): Promise<Answer<{ groupList: Group[] }>>;
  /** Also for a group that I am not in; rejects with 10010 when it is dissolved or unknown. */
  getGroupProfile(request: { groupID: string }): Promise<Answer<{ group: Group }>>;
  createGroup(request: NewGroup): Promise<Answer<{ group: Group }>>;
  joinGroup(request: {
    groupID: string;
    applyMessage?: string;
  }): Promise<Answer<{ status: JoinStatus; group: Group }>>;
  quitGroup(groupID: string): Promise<Answer>;
  dismissGroup(groupID: string): Promise<Answer>;
  updateGroupProfile(change: GroupChange): Promise<Answer<{ group: Group }>>;
  changeGroupOwner(request: { groupID: string; newOwnerID: string }): Promise<Answer>;
  /** In order of joining; `isCompleted` says that no more follow. */
  getGroupMemberList(request: {
    groupID: string;
    count?: number;
    offset?: number;
  }): Promise<Answer<{ memberList: GroupMember[]; isCompleted: boolean }>>;
  /** Empty for people who are not members. */
  getGroupMemberProfile(request: {
    groupID: string;
    userIDList: readonly string[];
  }): Promise<Answer<{ memberList: GroupMember[] }>>;
  addGroupMember(request: {
    groupID: string;
    userIDList: readonly string[];
  }): Promise<Answer<AddedMembers>>;
  deleteGroupMember(request: { groupID: string; userIDList: readonly string[] }): Promise<Answer>;
  setGroupMemberRole(request: {
    groupID: string;
    userID: string;
    role: GroupRole;
  }): Promise<Answer>;
  /** `muteTime` in seconds from now; 0 lifts the mute. */
  setGroupMemberMuteTime(request: {
    groupID: string;
    userID: string;
    muteTime: number;
  }): Promise<Answer>;
  /** The user's own name in the group when `userID` is left out. */
  setGroupMemberNameCard(request: {
    groupID: string;
    userID?: string;
    nameCard: string;
  }): Promise<Answer>;
  /** The open requests to all groups that the user owns or administers. */
  getGroupApplicationList(): Promise<Answer<{ applicationList: GroupApplication[] }>>;
  handleGroupApplication(request: {
    handleAction: 'Agree' | 'Reject';
    handleMessage?: string;
    application: Pick<GroupApplication, 'groupID' | 'messageKey'>;
  }): Promise<Answer>;
}
