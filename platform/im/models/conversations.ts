import type { ConversationType, MessageType, RemindType } from '@/platform/im/constants';
import type { MessagePayloads } from './messages';
import type { UserProfile } from './people';
import type { Group } from './groups';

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
export type ChatConversation = Conversation & ConversationMethods;
