import { z } from 'zod';
import { inOneLine } from '@/local/accounts/personNames';
import { everyPicture, isOwnAddress } from '@/local/api/ownAddress';
import { TYPES } from '@/platform/im/constants';
import { isStickerName } from '@/platform/im/stickerNames';
import type { CallName, OutgoingMessage, ServiceCalls } from '@/platform/im/protocol';

/** Schemas of all requests from phones, which are checked once on arrival. */
const id = z.string().min(1).max(128);
const ids = z.array(id).max(500);
const text = (length: number) => z.string().max(length);
const name = (length: number) => text(length).overwrite(inOneLine);
const count = z.number().int().min(0);
/** Moves a number into its range instead of refusing it, as for sizes and lengths that are only displayed. */
const between = (least: number, most: number) =>
  z.number().overwrite((given) => Math.min(most, Math.max(least, given)));
const side = between(0, 100_000);
const seconds = between(0, 24 * 3600);
const bytes = between(0, 2 ** 40);
const oneOf = <const T extends readonly string[]>(...values: T) => z.enum(values);

const joinOption = oneOf('FreeAccess', 'NeedPermission', 'DisableApply');
const inviteOption = oneOf('FreeAccess', 'NeedPermission', 'DisableInvite');
const groupType = oneOf('Private', 'Public', 'ChatRoom', 'AVChatRoom', 'Community');
const remindType = oneOf('AcceptAndNotify', 'AcceptNotNotify', 'Discard');

const address = text(2000).refine(isOwnAddress, 'Pictures and files must be uploaded first');

const image = z.object({
  type: z.number(),
  url: address,
  width: side,
  height: side,
  size: bytes.optional(),
});

/** A text in which phones look for a card. */
const card = (length: number) =>
  text(length).refine(
    (given) => everyPicture(given, isOwnAddress),
    'Pictures must be uploaded first',
  );

/** People send these kinds; group tips and notices come from the service alone. */
const payloads = {
  [TYPES.MSG_TEXT]: z.object({ text: text(20_000) }),
  [TYPES.MSG_FACE]: z.object({
    index: z.number(),
    data: text(100).refine(isStickerName, 'There is no such sticker'),
  }),
  [TYPES.MSG_IMAGE]: z.object({
    imageFormat: text(40).optional(),
    imageInfoArray: z.array(image).min(1).max(5),
  }),
  [TYPES.MSG_AUDIO]: z.object({
    url: address,
    remoteAudioUrl: address.optional(),
    second: seconds,
    size: bytes,
  }),
  [TYPES.MSG_VIDEO]: z.object({
    videoUrl: address,
    videoFormat: text(40).optional(),
    videoSecond: seconds,
    videoSize: bytes,
    snapshotUrl: address,
    snapshotWidth: side,
    snapshotHeight: side,
  }),
  [TYPES.MSG_FILE]: z.object({ fileName: text(500), fileSize: bytes, fileUrl: address }),
  [TYPES.MSG_LOCATION]: z.object({
    description: text(1000),
    latitude: between(-90, 90),
    longitude: between(-180, 180),
  }),
  [TYPES.MSG_CUSTOM]: z.object({
    data: card(60_000),
    description: card(2000),
    extension: card(10_000),
  }),
  [TYPES.MSG_MERGER]: z.object({
    title: text(500),
    abstractList: z.array(z.string()).max(100),
    compatibleText: text(1000),
    // Ids alone: the contents are read from the stored messages.
    messageList: z.array(z.object({ ID: id })).max(300),
    layersOverLimit: z.boolean().optional(),
  }),
};

const outgoing = z.discriminatedUnion(
  'type',
  Object.entries(payloads).map(
    ([type, payload]) =>
      z.object({
        type: z.literal(type),
        payload,
        ID: id,
        to: id,
        conversationType: oneOf('C2C', 'GROUP'),
        cloudCustomData: type === TYPES.MSG_CUSTOM ? card(20_000) : text(20_000),
        atUserList: ids.optional(),
      }),
    // The compiler can't follow the pairs of type and payload through the list.
  ) as never,
) as unknown as z.ZodType<OutgoingMessage>;

const conversationID = id;
const groupID = id;
const userID = id;
const ofConversation = z.object({ conversationID });
const upToNewest = ofConversation.extend({ newest: count.optional() });
const ofGroup = z.object({ groupID });
const ofPeople = z.object({ userIDList: ids });
const nothing = z.null();

/** The calls of signed-in phones; the socket server handles login, logout and heartbeats itself. */
export type Question = Exclude<CallName, 'login' | 'logout' | 'beat'>;

type Forms = { [Name in Question | 'login']: z.ZodType<ServiceCalls[Name]['request']> };

export const requestSchemas: Forms = {
  login: z.object({
    SDKAppID: z.number(),
    userID,
    userSig: text(500),
    deviceID: id,
    knownUpTo: count.optional(),
  }),

  sendMessage: outgoing,
  revokeMessage: z.object({ ID: id, conversationID }),
  deleteMessages: z.object({ conversationID, IDs: ids }),
  getMessages: z.object({
    conversationID,
    count: count.optional(),
    before: count.optional(),
  }),
  downloadMerger: z.object({ conversationID, ID: id }),
  searchMessages: z.object({
    conversationID: conversationID.optional(),
    keywordList: z.array(text(200)).max(5),
    matchAll: z.boolean(),
    cursor: text(20).optional(),
  }),

  getConversations: z.object({ after: text(60).optional() }),
  getConversation: ofConversation,
  readConversation: upToNewest,
  markConversations: z.object({
    conversationIDList: ids,
    markType: z.literal(TYPES.CONV_MARK_TYPE_UNREAD),
    enableMark: z.boolean(),
  }),
  pinConversation: z.object({ conversationID, isPinned: z.boolean() }),
  deleteConversation: upToNewest,
  clearHistory: upToNewest,
  setRemindType: z.object({ conversationIDList: ids, messageRemindType: remindType }),
  getReceiveOption: nothing,
  setReceiveOption: z.object({
    option: z.union([z.literal(0), z.literal(1), z.literal(2)]),
    // Spans of a day are not kept: the option holds all day.
    startSecond: z.literal(0),
    duration: z.literal(86_400),
  }),
  setPushToken: z.object({ token: text(4096) }),

  getProfiles: ofPeople,
  updateMyProfile: z.object({
    nick: name(200).optional(),
    avatar: address.optional(),
    selfSignature: text(2000).optional(),
    allowType: oneOf(
      TYPES.ALLOW_TYPE_ALLOW_ANY,
      TYPES.ALLOW_TYPE_NEED_CONFIRM,
      TYPES.ALLOW_TYPE_DENY_ANY,
    ).optional(),
    profileCustomField: z
      .array(z.object({ key: text(100), value: text(4000) }))
      .max(20)
      .optional(),
  }),

  getFriends: nothing,
  checkFriends: ofPeople.extend({ type: text(100) }),
  updateFriend: z.object({ userID, remark: text(200) }),
  deleteFriends: ofPeople.extend({ type: text(100) }),
  getFriendApplications: nothing,
  readFriendApplications: nothing,
  acceptFriend: z.object({ userID, type: text(100), remark: text(200).optional() }),
  refuseFriend: z.object({ userID }),
  deleteFriendApplication: z.object({
    userID,
    type: oneOf(
      TYPES.SNS_APPLICATION_SENT_TO_ME,
      TYPES.SNS_APPLICATION_SENT_BY_ME,
      TYPES.SNS_APPLICATION_TYPE_BOTH,
    ),
  }),
  getBlocked: nothing,
  block: ofPeople,
  unblock: ofPeople,

  getGroups: nothing,
  getGroup: ofGroup,
  createGroup: z.object({
    name: name(200),
    type: groupType,
    groupID: z
      .string()
      .regex(/^[\x20-\x7e]{0,64}$/)
      .optional(),
    avatar: address.optional(),
    introduction: text(1000).optional(),
    joinOption: joinOption.optional(),
    inviteOption: inviteOption.optional(),
    memberList: z.array(z.object({ userID })).max(500).optional(),
  }),
  joinGroup: ofGroup.extend({ applyMessage: text(500).optional() }),
  quitGroup: ofGroup,
  dismissGroup: ofGroup,
  updateGroup: ofGroup.extend({
    name: name(200).trim().min(1).optional(),
    avatar: address.optional(),
    introduction: text(1000).optional(),
    notification: text(1000).optional(),
    joinOption: joinOption.optional(),
    inviteOption: inviteOption.optional(),
  }),
  changeGroupOwner: ofGroup.extend({ newOwnerID: userID }),
  getMembers: ofGroup.extend({ count, offset: count }),
  getMemberProfiles: ofGroup.extend({ userIDList: ids }),
  addMembers: ofGroup.extend({ userIDList: ids }),
  deleteMembers: ofGroup.extend({ userIDList: ids }),
  setMemberRole: ofGroup.extend({ userID, role: oneOf('Admin', 'Member') }),
  muteMember: ofGroup.extend({ userID, muteTime: count }),
  setNameCard: ofGroup.extend({ userID: userID.optional(), nameCard: name(100) }),
  getGroupApplications: nothing,
  handleGroupApplication: ofGroup.extend({
    messageKey: text(40),
    handleAction: oneOf('Agree', 'Reject'),
    handleMessage: text(500).optional(),
  }),
};
