import { isGroupConversation, peerOf } from '@/platform/im/conversationIds';
import { errorReason } from '@/foundation/errors/errorReason';
import type { IMChat } from '@/platform/im/client/chat.types';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import { ERROR_CODE, TYPES } from '@/platform/im/constants';
import { parseVornaPrivacyFromProfileUser } from '@/foundation/people/privacyProfile';
import { DEFAULT_VORNA_PRIVACY, peerAllowsIncomingMessage } from '@/foundation/people/privacy';
import { refusalCode } from './sendRefusals';
import type { ChatSendBlockReason } from './sendGuardNotice';

const withoutPrefix = (id: string) => peerOf(id).trim();

/** `offline`: the service could not be asked, which says nothing about the friendship. */
export type Friendship = 'friend' | 'not-friend' | 'unavailable' | 'offline';

const unanswered = (error: unknown) =>
  errorReason(error) === 'offline' ? 'offline' : 'unavailable';

/** Both must count the other as a friend; the system account is everybody's friend. */
export async function checkC2CSendFriendship(
  chat: IMChat | undefined,
  peer: string,
): Promise<Friendship> {
  const userID = withoutPrefix(peer);
  if (!userID) return 'unavailable';
  if (isSystemImAccount(userID)) return 'friend';
  if (!chat) return 'unavailable';
  try {
    const request = { userIDList: [userID], type: TYPES.SNS_CHECK_TYPE_BOTH };
    const { data } = await chat.checkFriend(request);
    const relation = data.successUserIDList[0]?.relation;
    if (!relation) return 'unavailable';
    return relation === TYPES.SNS_TYPE_BOTH_WAY ? 'friend' : 'not-friend';
  } catch (error) {
    return unanswered(error);
  }
}

/** Friendship and the peer's own rule, asked together. */
export async function checkPeer(
  chat: IMChat | undefined,
  peer: string,
): Promise<{ friendship: Friendship; takesMessages: boolean }> {
  const userID = withoutPrefix(peer);
  if (isSystemImAccount(userID)) return { friendship: 'friend', takesMessages: true };
  const [friendship, profile] = await Promise.all([
    checkC2CSendFriendship(chat, userID),
    // If the peer's privacy rule can't be read, messages are allowed.
    chat?.getUserProfile({ userIDList: [userID] }).catch(() => undefined),
  ]);
  const privacy = parseVornaPrivacyFromProfileUser(profile?.data[0]) ?? DEFAULT_VORNA_PRIVACY;
  return { friendship, takesMessages: peerAllowsIncomingMessage(privacy, friendship === 'friend') };
}

export async function checkPeerAllowsIncomingC2CMessage(
  chat: IMChat | undefined,
  peer: string,
): Promise<boolean> {
  return withoutPrefix(peer) !== '' && (await checkPeer(chat, peer)).takesMessages;
}

export type GroupStanding =
  | { state: 'member'; muteUntil: number }
  | { state: 'dissolved' | 'not-in-group' | 'unavailable' | 'offline' };

/** Whether the group is there, whether I am in it, and until when (seconds) I am muted in it. */
export async function checkGroupStanding(
  chat: IMChat | undefined,
  groupID: string,
): Promise<GroupStanding> {
  const me = chat?.getMyUserID();
  if (!chat || !me || !groupID.trim()) return { state: 'unavailable' };
  try {
    const { data } = await chat.getGroupMemberProfile({ groupID, userIDList: [me] });
    const mine = data.memberList.find(({ userID }) => userID === me);
    return mine ? { state: 'member', muteUntil: mine.muteUntil } : { state: 'not-in-group' };
  } catch (error) {
    const isGone = refusalCode(error) === ERROR_CODE.GROUP_NOT_FOUND;
    return { state: isGone ? 'dissolved' : unanswered(error) };
  }
}

/** Viewers of a live room may write in it without being members. */
export async function isOpenRoom(chat: IMChat, groupID: string): Promise<boolean> {
  try {
    const { data } = await chat.getGroupProfile({ groupID });
    return data.group.type === TYPES.GRP_AVCHATROOM;
  } catch {
    return false;
  }
}

export const isMuteUntilActive = (muteUntil: number, now = Date.now()) =>
  muteUntil > Math.floor(now / 1000);

const GROUP_REASONS = {
  dissolved: 'group-dissolved',
  'not-in-group': 'not-in-group',
  unavailable: 'group-check-failed',
  offline: null,
} as const;

export const groupBlockReason = (standing: GroupStanding): ChatSendBlockReason | null =>
  standing.state === 'member' ? null : GROUP_REASONS[standing.state];

const FRIEND_REASONS = {
  friend: null,
  'not-friend': 'not-friend',
  unavailable: 'friend-check-failed',
  offline: null,
} as const;

export const friendBlockReason = (friendship: Friendship): ChatSendBlockReason | null =>
  FRIEND_REASONS[friendship];

/** Checked before anything is written, so that a conversation says at once why it is closed. */
export async function resolveConversationSendBlockReason(
  chat: IMChat | undefined,
  conversationID: string,
): Promise<ChatSendBlockReason | null> {
  const id = conversationID.trim();
  if (!id) return null;
  return isGroupConversation(id)
    ? groupBlockReason(await checkGroupStanding(chat, peerOf(id)))
    : friendBlockReason(await checkC2CSendFriendship(chat, id));
}
