import type {
  AllowType,
  ConversationType,
  FriendApplicationType,
  FriendRelation,
  GroupRole,
  GroupType,
  InviteOption,
  JoinOption,
  MessageQuoteTypeEnum,
  MessageType,
  RemindType,
  TYPES,
} from './constants';

// ---- people ----

export interface ProfileCustomField {
  key: string;
  value: string;
}

/** A person as everybody may see them. */
export interface UserProfile {
  userID: string;
  nick: string;
  avatar: string;
  selfSignature: string;
  /** Who may add this person as a friend without being asked. */
  allowType: AllowType;
  profileCustomField: ProfileCustomField[];
}

export interface Friend {
  userID: string;
  /** The name that I gave this friend; empty when I gave none. */
  remark: string;
  profile: UserProfile;
}

export interface FriendApplication {
  userID: string;
  nick: string;
  avatar: string;
  type: FriendApplicationType;
  wording: string;
  /** Seconds. */
  time: number;
}

export interface FriendCheck {
  userID: string;
  relation: FriendRelation;
}

// ---- groups ----

export interface GroupMember {
  userID: string;
  nick: string;
  avatar: string;
  nameCard: string;
  role: GroupRole;
  /** Seconds since the epoch until which the member may not write; 0 when not muted. */
  muteUntil: number;
  /** Seconds. */
  joinTime: number;
}

export interface Group {
  groupID: string;
  name: string;
  avatar: string;
  type: GroupType;
  introduction: string;
  notification: string;
  ownerID: string;
  memberCount: number;
  joinOption: JoinOption;
  inviteOption: InviteOption;
  /** Seconds. */
  createTime: number;
  /** My own entry; missing in a group that I am not a member of. */
  selfInfo?: GroupMember;
}

export interface GroupApplication {
  groupID: string;
  groupName: string;
  /** Who wants in, or the member who invites somebody. */
  applicant: string;
  applicantNick: string;
  /** Who would come in. */
  userID: string;
  nick: string;
  avatar: string;
  /** The person it concerns when a member invited somebody; else empty. */
  toUser: string;
  /** 2 for a member's invitation, anything else for a request to join. */
  applicationType: number;
  note: string;
  messageKey: string;
  /** Seconds. */
  addTime: number;
  /** 0 while it waits. */
  handleStatus: number;
}

// ---- what messages carry ----

export interface TextPayload {
  text: string;
}

export interface FacePayload {
  index: number;
  data: string;
}

export interface ImageInfo {
  /** 1 the original, 2 a large form, 3 the thumbnail. */
  type: number;
  url: string;
  width: number;
  height: number;
  size?: number;
}

export interface ImagePayload {
  imageFormat?: string;
  imageInfoArray: ImageInfo[];
}

export interface AudioPayload {
  url: string;
  remoteAudioUrl?: string;
  second: number;
  size: number;
}

export interface VideoPayload {
  videoUrl: string;
  videoFormat?: string;
  videoSecond: number;
  videoSize: number;
  snapshotUrl: string;
  snapshotWidth: number;
  snapshotHeight: number;
}

export interface FilePayload {
  fileName: string;
  fileSize: number;
  fileUrl: string;
}

export interface LocationPayload {
  description: string;
  latitude: number;
  longitude: number;
}

export interface CustomPayload {
  data: string;
  description: string;
  extension: string;
}

export interface MergerPayload {
  title: string;
  abstractList: string[];
  compatibleText: string;
  /** Plain records of the messages; missing until they are downloaded. */
  messageList?: IMMessage[];
  layersOverLimit?: boolean;
}

export interface TipMember {
  userID: string;
  nick: string;
  avatar: string;
  nameCard: string;
  /** Seconds of a new mute; 0 when it was lifted. */
  muteTime?: number;
}

export interface GroupTipPayload {
  groupID: string;
  /** One of `GRP_TIP_…`. */
  operationType: number;
  operatorID: string;
  operatorInfo: TipMember;
  userIDList: string[];
  memberList: TipMember[];
  newGroupProfile?: Partial<
    Pick<Group, 'name' | 'avatar' | 'notification' | 'introduction' | 'ownerID'>
  >;
}

export interface GroupNoticePayload {
  /** 1 a request to join and 23 an invitation wait for an answer; the others only inform. */
  operationType: number;
  operatorID: string;
  groupProfile: Pick<Group, 'groupID' | 'name'>;
  handleMessage: string;
}

export interface MessagePayloads {
  [TYPES.MSG_TEXT]: TextPayload;
  [TYPES.MSG_FACE]: FacePayload;
  [TYPES.MSG_IMAGE]: ImagePayload;
  [TYPES.MSG_AUDIO]: AudioPayload;
  [TYPES.MSG_VIDEO]: VideoPayload;
  [TYPES.MSG_FILE]: FilePayload;
  [TYPES.MSG_LOCATION]: LocationPayload;
  [TYPES.MSG_CUSTOM]: CustomPayload;
  [TYPES.MSG_MERGER]: MergerPayload;
  [TYPES.MSG_GRP_TIP]: GroupTipPayload;
  [TYPES.MSG_GRP_SYS_NOTICE]: GroupNoticePayload;
}

// ---- what rows draw of them ----

/** A run of text, or an emoji that has a picture and no character of its own. */
export type TextSegment =
  { name: 'text'; text: string } | { name: 'img'; src: string; emojiKey: string };

export interface MessageContents {
  [TYPES.MSG_TEXT]: { text: TextSegment[] };
  [TYPES.MSG_FACE]: { url: string; name: string };
  [TYPES.MSG_IMAGE]: { url: string; width: number; height: number; imageInfoArray: ImageInfo[] };
  [TYPES.MSG_AUDIO]: { url: string; localUrl: string; second: number };
  [TYPES.MSG_VIDEO]: {
    url: string;
    snapshotUrl: string;
    snapshotWidth: number;
    snapshotHeight: number;
    second: number;
  };
  [TYPES.MSG_FILE]: { name: string; url: string; size: number };
  [TYPES.MSG_LOCATION]: LocationPayload;
  /** Both hold the card's description, else the kit's "[Custom Message]"; the card itself is in `payload`. */
  [TYPES.MSG_CUSTOM]: { custom: string; text: string };
  [TYPES.MSG_MERGER]: MergerPayload;
  [TYPES.MSG_GRP_TIP]: { text: string; opMember: TipMember; memberList: TipMember[] };
  [TYPES.MSG_GRP_SYS_NOTICE]: { text: string; operationType: number };
}

// ---- messages ----

/** "unSend" while it is on its way, "fail" when it was refused or could not be delivered. */
export type MessageStatus = 'unSend' | 'success' | 'fail';

interface MessageFields {
  /** Given by the sender's device; it stays the same from the first try to the peer's list. */
  ID: string;
  conversationID: string;
  conversationType: ConversationType;
  flow: 'in' | 'out';
  from: string;
  to: string;
  nick: string;
  nameCard: string;
  avatar: string;
  /** Seconds; the sender's clock until the service has taken the message. */
  time: number;
  /** Grows within the conversation; missing until the service has taken the message. */
  sequence?: number;
  status: MessageStatus;
  isRevoked: boolean;
  isDeleted: boolean;
  isPeerRead: boolean;
  /** Who recalled it. */
  revoker?: string;
  /** JSON text that reaches the peer unchanged. */
  cloudCustomData: string;
  /** Who is mentioned; `MSG_AT_ALL` for everybody. */
  atUserList?: string[];
  /** From 0 to 1 while a file of this message is uploaded. */
  progress?: number;
  /** The file on this device that a message from here carries; it never leaves the device. */
  localFile?: SourceFile;
  /** Why the last try failed. */
  _errorCode?: number | string;
  _error?: unknown;
}

/** A message as a plain record. Testing `type` tells what `payload` holds. */
export type IMMessage<T extends MessageType = MessageType> = {
  [K in T]: MessageFields & { type: K; payload: MessagePayloads[K] };
}[T];

export interface MessageMethods {
  /** The plain record under this model. */
  getMessage(): IMMessage;
  readonly _message: IMMessage;
  revokeMessage(): Promise<void>;
  /** Deletes it for this account only. */
  deleteMessage(): Promise<void>;
  resendMessage(): Promise<void>;
}

/** A message as the engine's list holds it: replaced by a new object whenever anything in it changes. */
export type MessageModel<T extends MessageType = MessageType> = {
  [K in T]: IMMessage<K> & MessageMethods & { getMessageContent(): MessageContents[K] };
}[T];

/** The `messageReply` entry in the `cloudCustomData` of an answer. */
export interface MessageReply {
  version: 1;
  messageID: string;
  messageAbstract: string;
  messageSender: string;
  messageType: MessageQuoteTypeEnum;
  /** Seconds. */
  messageTime: number;
  messageSequence: number;
}

// ---- conversations ----

export interface LastMessage {
  /** Seconds. */
  lastTime: number;
  lastSequence: number;
  fromAccount: string;
  nick: string;
  nameCard: string;
  type: MessageType;
  payload: MessagePayloads[MessageType];
  /** Its text without the sender's name. */
  messageForShow: string;
  isRevoked: boolean;
  revoker?: string;
  isPeerRead: boolean;
}

export interface GroupAtInfo {
  from: string;
  sequence: number;
  isAtAll: boolean;
}

/** How a group ended for somebody who did not end it themselves. */
export type GroupEnding = 'dissolved' | 'removed';

export interface Conversation {
  /** "C2C" and a user id, or "GROUP" and a group id. */
  conversationID: string;
  type: ConversationType;
  unreadCount: number;
  /** Holds `CONV_MARK_TYPE_UNREAD` when the user marked it unread. */
  markList: string[];
  isPinned: boolean;
  isMuted: boolean;
  messageRemindType: RemindType;
  /** Unread messages that mention me. */
  groupAtInfoList: GroupAtInfo[];
  draftText: string;
  lastMessage?: LastMessage;
  userProfile?: Pick<UserProfile, 'userID' | 'nick' | 'avatar'>;
  /** My own name for the peer; empty without one. */
  remark: string;
  groupProfile?: Pick<Group, 'groupID' | 'name' | 'avatar' | 'type' | 'memberCount'>;
  /** Of a group that is over for me. It stays in the list until I delete it. */
  ending?: GroupEnding;
}

export interface ConversationMethods {
  readonly showName: string;
  /** The remark or nick of a person, the name of a group, else the bare id. */
  getShowName(): string;
  getAvatar(): string;
  /** The preview line: a draft, else the last message, in groups with its sender's name in front. */
  getLastMessage(form: 'text'): string;
  /** The preview's red beginning when somebody mentioned me; else the empty text. */
  getGroupAtInfo(): string;
  /** Pins or unpins. */
  pinConversation(): Promise<void>;
  /** Mutes or unmutes. */
  muteConversation(): Promise<void>;
  deleteConversation(): Promise<void>;
}

/** A conversation as the engine's list holds it: a new object when it changed, the same one otherwise. */
export type ConversationModel = Conversation & ConversationMethods;

// ---- files ----

/** A file as pickers, cameras and recorders hand it over; its address is local to this device. */
export interface SourceFile {
  uri: string;
  type?: string | null;
  name?: string | null;
  fileName?: string | null;
  size?: number | null;
  fileSize?: number | null;
  width?: number | null;
  height?: number | null;
  /** Milliseconds. */
  duration?: number | null;
  /** A local picture of a video's beginning. */
  snapshotPath?: string | null;
}
