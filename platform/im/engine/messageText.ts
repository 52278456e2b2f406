import { withEmojiCharacters } from './basicEmoji';
import { DELETED_ACCOUNT, MessageQuoteTypeEnum, TYPES } from '@/platform/im/constants';
import type { LastMessage } from '@/platform/im/models/conversations';
import type { IMMessage } from '@/platform/im/models/messages';
import type { GroupTipPayload, TipMember } from '@/platform/im/models/payloads';

/** Looks up a text by its key, such as "Chat.IMAGE". */
export type Translate = (key: string) => string;

/** A person's own name; for a deleted account, words in the reader's language. */
export const shownNick = (nick: string, t: Translate): string =>
  nick === DELETED_ACCOUNT ? t('Conversation.DELETED') : nick;

const nameOf = (member: TipMember, t: Translate) =>
  member.nameCard || shownNick(member.nick, t) || member.userID;
const sentence = (...words: string[]) => words.filter(Boolean).join(' ');

/** How many characters of names leave room for the event itself. */
const ROOM_FOR_NAMES = 44;

/** The names in a group event, beginning with "you" for the reader; of many people only the first ones. */
function namesOf(members: readonly TipMember[], t: Translate, reader?: string): string {
  const others = members
    .filter(({ userID }) => userID !== reader)
    .map((member) => nameOf(member, t));
  const names = others.length < members.length ? [t('ChatSetting.YOU'), ...others] : others;
  let room = ROOM_FOR_NAMES;
  const named = names.filter(({ length }, at) => (room -= length + 2) >= 0 || at === 0);
  const listed = named.join(t('Message.AND'));
  if (named.length === names.length) return listed;
  const more = t('Message.AND_OTHERS').replace('{{others}}', String(names.length - named.length));
  return `${listed} ${more}`;
}

/** A group event in one line; a reader who is its only subject is addressed as "you". */
export function groupTipText(tip: GroupTipPayload, t: Translate, reader?: string): string {
  const { memberList, operatorInfo, newGroupProfile: changed } = tip;
  const told = (people: readonly TipMember[], key: string, what?: string) =>
    people.length === 1 && people[0]?.userID === reader
      ? sentence(t(`${key}_YOU`), what ?? '')
      : sentence(namesOf(people, t, reader), t(key), what ?? '');
  switch (tip.operationType) {
    case TYPES.GRP_TIP_MBR_JOIN:
      return told(memberList, 'Message.JOIN_GROUP');
    case TYPES.GRP_TIP_MBR_QUIT:
      return told(memberList.length ? memberList : [operatorInfo], 'Message.QUIT_GROUP');
    case TYPES.GRP_TIP_MBR_KICKED_OUT:
      return sentence(namesOf(memberList, t), t('Message.BY') + t('Message.KICK_GROUP'));
    case TYPES.GRP_TIP_MBR_SET_ADMIN:
      return told(memberList, 'Message.ADMIN_SETTED');
    case TYPES.GRP_TIP_MBR_CANCELED_ADMIN:
      return told(memberList, 'Message.ADMIN_CANCELED');
    case TYPES.GRP_TIP_MBR_PROFILE_UPDATED:
      return told(memberList, memberList[0]?.muteTime ? 'Message.MUTED' : 'Message.UNMUTED');
    case TYPES.GRP_TIP_GRP_PROFILE_UPDATED:
      if (changed?.ownerID) return told(memberList, 'Message.GROUP_ONWER');
      if (changed?.name) return told([operatorInfo], 'Message.UPDATE_GROUP_NAME', changed.name);
      if (changed?.notification) {
        return told([operatorInfo], 'Message.UPDATE_GROUP_NOTIFICATION', changed.notification);
      }
  }
  return t('Chat.GROUP_NOTIFICATION');
}

/** A message in one line, without its sender. */
export function messageAbstract(
  message: Pick<IMMessage, 'type' | 'payload'>,
  t: Translate,
  reader?: string,
): string {
  // `type` and `payload` belong together, which a record that was taken apart no longer shows.
  const { type, payload } = message as IMMessage;
  switch (type) {
    case TYPES.MSG_TEXT:
      return withEmojiCharacters(payload.text);
    case TYPES.MSG_FACE:
      return t('Chat.STICKERS');
    case TYPES.MSG_IMAGE:
      return t('Chat.IMAGE');
    case TYPES.MSG_AUDIO:
      return t('Chat.VOICE');
    case TYPES.MSG_VIDEO:
      return t('Chat.VIDEO');
    case TYPES.MSG_FILE:
      return t('Chat.FILE');
    case TYPES.MSG_LOCATION:
      return t('Chat.LOCATION');
    case TYPES.MSG_MERGER:
      return t('Chat.CHAT_HISTORY');
    case TYPES.MSG_GRP_TIP:
      return groupTipText(payload, t, reader);
    case TYPES.MSG_CUSTOM:
      return payload.description || t('Chat.CUSTOM_MESSAGE');
    case TYPES.MSG_GRP_SYS_NOTICE:
      return t('Chat.GROUP_NOTIFICATION');
    default:
      return t('Chat.UNREADABLE_MESSAGE');
  }
}

/** The last message of a conversation in one line; in groups with its sender's name in front. */
export function lastMessageLine(last: LastMessage, isGroup: boolean, me: string, t: Translate) {
  const isOwn = last.fromAccount === me;
  const sender = last.nameCard || shownNick(last.nick, t) || last.fromAccount;
  if (last.isRevoked) return (isOwn ? t('Chat.YOU') : sender) + t('Chat.REVOKED_MESSAGE');
  const isFromPerson = last.type !== TYPES.MSG_GRP_TIP && last.type !== TYPES.MSG_GRP_SYS_NOTICE;
  return isGroup && !isOwn && isFromPerson
    ? `${sender}: ${last.messageForShow}`
    : last.messageForShow;
}

export const QUOTE_TYPES: Partial<Record<IMMessage['type'], MessageQuoteTypeEnum>> = {
  [TYPES.MSG_TEXT]: MessageQuoteTypeEnum.TYPE_TEXT,
  [TYPES.MSG_CUSTOM]: MessageQuoteTypeEnum.TYPE_CUSTOM,
  [TYPES.MSG_IMAGE]: MessageQuoteTypeEnum.TYPE_IMAGE,
  [TYPES.MSG_AUDIO]: MessageQuoteTypeEnum.TYPE_SOUND,
  [TYPES.MSG_VIDEO]: MessageQuoteTypeEnum.TYPE_VIDEO,
  [TYPES.MSG_FILE]: MessageQuoteTypeEnum.TYPE_FILE,
  [TYPES.MSG_LOCATION]: MessageQuoteTypeEnum.TYPE_LOCATION,
  [TYPES.MSG_FACE]: MessageQuoteTypeEnum.TYPE_FACE,
  [TYPES.MSG_GRP_TIP]: MessageQuoteTypeEnum.TYPE_GROUP_TIPS,
  [TYPES.MSG_MERGER]: MessageQuoteTypeEnum.TYPE_MERGER,
};
