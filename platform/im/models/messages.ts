import type {
  ConversationType,
  MessageQuoteTypeEnum,
  MessageType,
  TYPES,
} from '@/platform/im/constants';
import type {
  AudioPayload,
  CustomPayload,
  FacePayload,
  FilePayload,
  GroupNoticePayload,
  GroupTipPayload,
  ImagePayload,
  LocationPayload,
  TextPayload,
  VideoPayload,
} from './payloads';
import type { SourceFile } from './sourceFile';

export interface MergerPayload {
  title: string;
  abstractList: string[];
  compatibleText: string;
  /** Plain records of the messages; missing until they are downloaded. */
  messageList?: IMMessage[];
  layersOverLimit?: boolean;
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
  /** The id of the message whose row this one takes over: the device had shown that one until the service posted this. */
  inPlaceOf?: string;
  /** Why the last try failed. */
  _errorCode?: number | string;
  _error?: unknown;
}

/** A message as a plain record. Testing `type` tells what `payload` holds. */
export type IMMessage<T extends MessageType = MessageType> = {
  [K in T]: MessageFields & { type: K; payload: MessagePayloads[K] };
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
