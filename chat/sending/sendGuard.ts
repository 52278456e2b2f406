import { AppError } from '@/foundation/errors/appError';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { beforeSignOut } from '@/foundation/session/beforeSignOut';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import type { IMChat, SendGuard } from '@/platform/im/client/chat.types';
import { ChatError } from '@/platform/im/client/chatError';
import { ERROR_CODE, TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';
import {
  checkGroupStanding,
  checkPeer,
  friendBlockReason,
  groupBlockReason,
  isMuteUntilActive,
  isOpenRoom,
} from './sendChecks';
import {
  showChatSendGuardNotice,
  type ChatSendBlockReason,
  type ChatSendGuardNotice,
} from './sendGuardNotice';

export type ChatSendErrorCode =
  | 'VORNA_NOT_FRIEND'
  | 'VORNA_FRIEND_CHECK_FAILED'
  | 'VORNA_PRIVACY_MESSAGE_BLOCKED'
  | 'VORNA_GROUP_DISSOLVED'
  | 'VORNA_NOT_IN_GROUP'
  | 'VORNA_GROUP_MEMBER_CHECK_FAILED'
  | 'VORNA_GROUP_MUTED';

const ERROR_CODES: Record<ChatSendBlockReason, ChatSendErrorCode> = {
  'not-friend': 'VORNA_NOT_FRIEND',
  'friend-check-failed': 'VORNA_FRIEND_CHECK_FAILED',
  'group-dissolved': 'VORNA_GROUP_DISSOLVED',
  'not-in-group': 'VORNA_NOT_IN_GROUP',
  'group-check-failed': 'VORNA_GROUP_MEMBER_CHECK_FAILED',
};

const REASONS: Record<ChatSendErrorCode, PlainTextKey> = {
  VORNA_NOT_FRIEND: 'chat.blockedNotFriend',
  VORNA_FRIEND_CHECK_FAILED: 'chat.blockedFriendCheck',
  VORNA_PRIVACY_MESSAGE_BLOCKED: 'privacy.cannotMessagePeer',
  VORNA_GROUP_DISSOLVED: 'chat.groupDissolved',
  VORNA_NOT_IN_GROUP: 'chat.blockedNotInGroup',
  VORNA_GROUP_MEMBER_CHECK_FAILED: 'chat.blockedGroupCheck',
  VORNA_GROUP_MUTED: 'chat.mutedCannotSend',
};

/** A message that the app's own rules keep back. */
class ChatSendBlockedError extends AppError<ChatSendErrorCode> {
  override name = 'ChatSendBlockedError';
  readonly data: { message: IMMessage };
  constructor(code: ChatSendErrorCode, message: IMMessage) {
    super(code, REASONS[code]);
    this.data = { message: { ...message, status: 'fail' } };
  }
}

const isRefused = (error: unknown, code: number) =>
  error instanceof ChatError && error.code === code;

/** Whether the user has already been told why the message wasn't sent. */
export const isRefusalTold = (error: unknown): boolean =>
  error instanceof ChatSendBlockedError ||
  isRefused(error, ERROR_CODE.SILENCED) ||
  isRefused(error, ERROR_CODE.TOO_LARGE) ||
  isRefused(error, ERROR_CODE.TOO_OFTEN);

/** The service has refused everything from this account for a while. */
const alertSilenced = () =>
  showThemedAlert({
    message: t('failure.silenced'),
    buttons: [
      { text: t('common.confirm'), style: 'cancel' },
      {
        text: t('appeal.header.helpFeedback'),
        onPress: () => navigationRef.navigate('HelpFeedback'),
      },
    ],
  });

const MUTE_ALERT_PAUSE_MS = 1500;
let mutedToldAt = 0;

/** Greetings that this app sends between new friends, by their message's id. */
const ownGreetings = new Set<string>();

/**
 * Lets one greeting pass the privacy rule of a person who takes no messages. Only by id: a mark in the message could be
 * forged.
 */
export function allowOwnGreeting(messageID: string): void {
  ownGreetings.add(messageID);
}

function blockSend(message: IMMessage, reason: ChatSendBlockReason): never {
  const conversationID: ChatSendGuardNotice['conversationID'] =
    message.conversationType + message.to;
  showChatSendGuardNotice(reason, conversationID);
  throw new ChatSendBlockedError(ERROR_CODES[reason], message);
}

/** The message waits in the list for another try, as any other that finds no line. */
const offlineError = () => new ChatError(ERROR_CODE.OFFLINE, 'The chat service does not answer');

async function guardC2CSend(chat: IMChat, message: IMMessage): Promise<void> {
  if (ownGreetings.has(message.ID)) return;
  const { friendship, takesMessages } = await checkPeer(chat, message.to);
  if (friendship === 'offline') throw offlineError();
  const reason = friendBlockReason(friendship);
  if (reason) blockSend(message, reason);
  if (takesMessages) return;
  showThemedAlert({ message: t('privacy.cannotMessagePeer') });
  throw new ChatSendBlockedError('VORNA_PRIVACY_MESSAGE_BLOCKED', message);
}

async function guardGroupSend(chat: IMChat, message: IMMessage): Promise<void> {
  const standing = await checkGroupStanding(chat, message.to);
  if (standing.state === 'offline') throw offlineError();
  const reason = groupBlockReason(standing);
  if (reason) {
    if (reason !== 'group-dissolved' && (await isOpenRoom(chat, message.to))) return;
    blockSend(message, reason);
  }
  if (standing.state !== 'member' || !isMuteUntilActive(standing.muteUntil)) return;
  if (Date.now() - mutedToldAt >= MUTE_ALERT_PAUSE_MS) {
    mutedToldAt = Date.now();
    showThemedAlert({ message: t('chat.mutedCannotSend') });
  }
  throw new ChatSendBlockedError('VORNA_GROUP_MUTED', message);
}

/** The app's own rules for sending, and the messages for refusals of the service. */
export const sendGuard: SendGuard = {
  check: (chat, message) =>
    message.conversationType === TYPES.CONV_GROUP
      ? guardGroupSend(chat, message)
      : guardC2CSend(chat, message),
  around: (sending) => beforeSignOut(sending, 'chat.notSent'),
  onFailed(error) {
    if (isRefused(error, ERROR_CODE.SILENCED)) alertSilenced();
    if (isRefused(error, ERROR_CODE.TOO_OFTEN)) {
      showToast({ type: 'info', text1: t('failure.tooOften') });
    }
    // A proxy may accept less than the service behind it.
    if (isRefused(error, ERROR_CODE.TOO_LARGE)) {
      showToast({ type: 'error', text1: t('failure.tooLarge') });
    }
  },
};
