import { LINE_CODE } from '@/platform/streams/frames';

/** Words of the chat layer: what conversations, messages, groups and friendships can be. */
export const TYPES = {
  CONV_C2C: 'C2C',
  CONV_GROUP: 'GROUP',
  CONV_MARK_TYPE_UNREAD: 'unread',

  MSG_TEXT: 'TIMTextElem',
  MSG_FACE: 'TIMFaceElem',
  MSG_IMAGE: 'TIMImageElem',
  MSG_AUDIO: 'TIMSoundElem',
  MSG_VIDEO: 'TIMVideoFileElem',
  MSG_FILE: 'TIMFileElem',
  MSG_LOCATION: 'TIMLocationElem',
  MSG_CUSTOM: 'TIMCustomElem',
  MSG_MERGER: 'TIMRelayElem',
  MSG_GRP_TIP: 'TIMGroupTipElem',
  MSG_GRP_SYS_NOTICE: 'TIMGroupSystemNoticeElem',

  /** Stands in a mention list for every member of the group. */
  MSG_AT_ALL: '__kImSDK_MesssageAtALL__',

  MSG_REMIND_ACPT_AND_NOTE: 'AcceptAndNotify',
  MSG_REMIND_ACPT_NOT_NOTE: 'AcceptNotNotify',
  MSG_REMIND_DISCARD: 'Discard',

  GRP_WORK: 'Private',
  GRP_PUBLIC: 'Public',
  GRP_MEETING: 'ChatRoom',
  GRP_AVCHATROOM: 'AVChatRoom',
  GRP_COMMUNITY: 'Community',

  GRP_MBR_ROLE_OWNER: 'Owner',
  GRP_MBR_ROLE_ADMIN: 'Admin',
  GRP_MBR_ROLE_MEMBER: 'Member',
  GRP_MBR_ROLE_CUSTOM: 'Custom',

  JOIN_OPTIONS_FREE_ACCESS: 'FreeAccess',
  JOIN_OPTIONS_NEED_PERMISSION: 'NeedPermission',
  JOIN_OPTIONS_DISABLE_APPLY: 'DisableApply',

  INVITE_OPTIONS_FREE_ACCESS: 'FreeAccess',
  INVITE_OPTIONS_NEED_PERMISSION: 'NeedPermission',
  INVITE_OPTIONS_DISABLE_INVITE: 'DisableInvite',

  JOIN_STATUS_SUCCESS: 'JoinedSuccess',
  JOIN_STATUS_ALREADY_IN_GROUP: 'AlreadyInGroup',
  JOIN_STATUS_WAIT_APPROVAL: 'WaitAdminApproval',

  /** The kinds of group tips: the `operationType` of their payload. */
  GRP_TIP_MBR_JOIN: 1,
  GRP_TIP_MBR_QUIT: 2,
  GRP_TIP_MBR_KICKED_OUT: 3,
  GRP_TIP_MBR_SET_ADMIN: 4,
  GRP_TIP_MBR_CANCELED_ADMIN: 5,
  GRP_TIP_GRP_PROFILE_UPDATED: 6,
  GRP_TIP_MBR_PROFILE_UPDATED: 7,

  /** The `operationType` of a group system notice; the two that wait for an owner or admin. */
  GRP_NOTICE_JOIN_APPLICATION: 1,
  GRP_NOTICE_INVITE_APPLICATION: 23,

  SNS_CHECK_TYPE_BOTH: 'CheckResult_Type_Both',
  SNS_CHECK_TYPE_SINGLE: 'CheckResult_Type_Single',
  SNS_TYPE_NO_RELATION: 'CheckResult_Type_NoRelation',
  SNS_TYPE_A_WITH_B: 'CheckResult_Type_AWithB',
  SNS_TYPE_B_WITH_A: 'CheckResult_Type_BWithA',
  SNS_TYPE_BOTH_WAY: 'CheckResult_Type_BothWay',
  SNS_DELETE_TYPE_SINGLE: 'Delete_Type_Single',
  SNS_DELETE_TYPE_BOTH: 'Delete_Type_Both',
  SNS_APPLICATION_SENT_TO_ME: 'Pendency_Type_ComeIn',
  SNS_APPLICATION_SENT_BY_ME: 'Pendency_Type_SendOut',
  SNS_APPLICATION_TYPE_BOTH: 'Pendency_Type_Both',
  SNS_APPLICATION_AGREE: 'Response_Action_Agree',
  SNS_APPLICATION_AGREE_AND_ADD: 'Response_Action_AgreeAndAdd',

  ALLOW_TYPE_ALLOW_ANY: 'AllowType_Type_AllowAny',
  ALLOW_TYPE_NEED_CONFIRM: 'AllowType_Type_NeedConfirm',
  ALLOW_TYPE_DENY_ANY: 'AllowType_Type_DenyAny',

  /** Whether this account receives all messages, none, or all without notifications. */
  V2TIM_RECEIVE_MESSAGE: 0,
  V2TIM_NOT_RECEIVE_MESSAGE: 1,
  V2TIM_RECEIVE_NOT_NOTIFY_MESSAGE: 2,

  KICKED_OUT_MULT_ACCOUNT: 'multipleAccount',
  KICKED_OUT_MULT_DEVICE: 'multipleDevice',
  KICKED_OUT_USERSIG_EXPIRED: 'userSigExpired',
  KICKED_OUT_REST_API: 'REST_API_Kick',

  NET_STATE_CONNECTED: 'connected',
  NET_STATE_CONNECTING: 'connecting',
  NET_STATE_DISCONNECTED: 'disconnected',
} as const;

type Types = typeof TYPES;
export type ConversationType = Types['CONV_C2C' | 'CONV_GROUP'];
export type MessageType = Types[
  | 'MSG_TEXT'
  | 'MSG_FACE'
  | 'MSG_IMAGE'
  | 'MSG_AUDIO'
  | 'MSG_VIDEO'
  | 'MSG_FILE'
  | 'MSG_LOCATION'
  | 'MSG_CUSTOM'
  | 'MSG_MERGER'
  | 'MSG_GRP_TIP'
  | 'MSG_GRP_SYS_NOTICE'];
export type RemindType = Types[
  'MSG_REMIND_ACPT_AND_NOTE' | 'MSG_REMIND_ACPT_NOT_NOTE' | 'MSG_REMIND_DISCARD'];
export type GroupType = Types[
  'GRP_WORK' | 'GRP_PUBLIC' | 'GRP_MEETING' | 'GRP_AVCHATROOM' | 'GRP_COMMUNITY'];
export type GroupRole = Types[
  'GRP_MBR_ROLE_OWNER' | 'GRP_MBR_ROLE_ADMIN' | 'GRP_MBR_ROLE_MEMBER' | 'GRP_MBR_ROLE_CUSTOM'];
export type GroupJoinOption = Types[
  'JOIN_OPTIONS_FREE_ACCESS' | 'JOIN_OPTIONS_NEED_PERMISSION' | 'JOIN_OPTIONS_DISABLE_APPLY'];
export type GroupInviteOption = Types[
  | 'INVITE_OPTIONS_FREE_ACCESS'
  | 'INVITE_OPTIONS_NEED_PERMISSION'
  | 'INVITE_OPTIONS_DISABLE_INVITE'];
export type JoinStatus = Types[
  'JOIN_STATUS_SUCCESS' | 'JOIN_STATUS_ALREADY_IN_GROUP' | 'JOIN_STATUS_WAIT_APPROVAL'];
export type AllowType = Types[
  'ALLOW_TYPE_ALLOW_ANY' | 'ALLOW_TYPE_NEED_CONFIRM' | 'ALLOW_TYPE_DENY_ANY'];
export type FriendRelation = Types[
  'SNS_TYPE_NO_RELATION' | 'SNS_TYPE_A_WITH_B' | 'SNS_TYPE_B_WITH_A' | 'SNS_TYPE_BOTH_WAY'];
export type FriendApplicationType = Types[
  'SNS_APPLICATION_SENT_TO_ME' | 'SNS_APPLICATION_SENT_BY_ME' | 'SNS_APPLICATION_TYPE_BOTH'];
export type KickType = Types[
  | 'KICKED_OUT_MULT_ACCOUNT'
  | 'KICKED_OUT_MULT_DEVICE'
  | 'KICKED_OUT_USERSIG_EXPIRED'
  | 'KICKED_OUT_REST_API'];
export type NetState = Types[
  'NET_STATE_CONNECTED' | 'NET_STATE_CONNECTING' | 'NET_STATE_DISCONNECTED'];
export type ReceiveOption = Types[
  'V2TIM_RECEIVE_MESSAGE' | 'V2TIM_NOT_RECEIVE_MESSAGE' | 'V2TIM_RECEIVE_NOT_NOTIFY_MESSAGE'];

/** The events of the chat object; `IMChatEvents` has their data. */
export const EVENT = {
  SDK_READY: 'sdkStateReady',
  SDK_NOT_READY: 'sdkStateNotReady',
  NET_STATE_CHANGE: 'netStateChange',
  KICKED_OUT: 'kickedOut',
  MESSAGE_RECEIVED: 'onMessageReceived',
  MESSAGE_CHANGED: 'onMessageChanged',
  MESSAGE_REVOKED: 'onMessageRevoked',
  MESSAGE_DELETED: 'onMessageDeleted',
  MESSAGE_READ_BY_PEER: 'onMessageReadByPeer',
  CONVERSATION_LIST_UPDATED: 'onConversationListUpdated',
  CONVERSATION_DELETED: 'onConversationDeleted',
  GROUP_LIST_UPDATED: 'onGroupListUpdated',
  GROUP_MEMBER_UPDATED: 'onGroupMemberUpdated',
  HISTORY_GAP: 'onHistoryGap',
  PROFILE_UPDATED: 'onProfileUpdated',
  FRIEND_LIST_UPDATED: 'onFriendListUpdated',
  FRIEND_APPLICATION_LIST_UPDATED: 'onFriendApplicationListUpdated',
  BLACKLIST_UPDATED: 'onBlacklistUpdated',
} as const;

/** The engine's stores. */
export const StoreName = {
  CONV: 'conv',
  CHAT: 'chat',
  GRP: 'grp',
  USER: 'user',
  FRIEND: 'friend',
  CUSTOM: 'custom',
} as const;

/** The kind of a quoted message, as the reply record names it; read both ways, by name and by number. */
export enum MessageQuoteTypeEnum {
  TYPE_NONE = 0,
  TYPE_TEXT = 1,
  TYPE_CUSTOM = 2,
  TYPE_IMAGE = 3,
  TYPE_SOUND = 4,
  TYPE_VIDEO = 5,
  TYPE_FILE = 6,
  TYPE_LOCATION = 7,
  TYPE_FACE = 8,
  TYPE_GROUP_TIPS = 9,
  TYPE_MERGER = 10,
}

/** A picture with more would take a reader's phone hundreds of megabytes, also to draw it small. */
export const MOST_POINTS = 25_000_000;

/** Codes that refusals carry and callers act on. */
export const ERROR_CODE = {
  OFFLINE: LINE_CODE.offline,
  UNCONFIRMED: LINE_CODE.unconfirmed,
  SESSION_ENDED: LINE_CODE.sessionEnded,
  CREDENTIALS_EXPIRED: 70013,
  CONVERSATION_NOT_FOUND: -100003,
  /** The app itself refuses it, without asking the service. */
  REFUSED_HERE: -100004,
  /** Of a file, or of anything else that a front finds too large. */
  TOO_LARGE: 413,
  /** A proxy answers that it can’t reach the service, as while that restarts. */
  UNAVAILABLE: 503,
  GROUP_NOT_FOUND: 10010,
  NOT_IN_GROUP: 10011,
  MUTED: 10017,
  /** More than a person writes. */
  TOO_OFTEN: 10018,
  PEER_BLACKLIST: 20007,
  /** By those who look after Vorna, in every chat. */
  SILENCED: 20012,
  /** Nothing was recognised, whatever the language. */
  VOICE_NOT_RECOGNISED: 2118,
  VOICE_ADDRESS_MISSING: 2119,
  /** Nothing was recognised, and only English can be. */
  VOICE_NOT_ENGLISH: 2120,
} as const;

/** The nickname that services give to deleted accounts; `shownNick` translates it. */
export const DELETED_ACCOUNT = 'Deleted account';
