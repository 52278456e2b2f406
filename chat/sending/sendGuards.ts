/*
 * Replaces the two sending methods of a chat object with versions that first ask whether the
 * message may go out. A group message is judged by the sender's standing and mute, any other by
 * friendship and the peer's privacy. A block throws before the service is called; a refusal by the
 * service comes back through the same catch, which marks the message, tells the user where needed
 * and throws on. The voice, the allowed greetings and the time of the last mute alert belong to
 * the module, so guarded chat objects share them. A greeting has to be allowed before it is sent.
 */
import { AppError } from '@/foundation/errors/appError';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import type { IMChat } from '@/platform/im/client/chat.types';
import { ChatError } from '@/platform/im/client/chatError';
import { ERROR_CODE, TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models';
import {
  checkGroupStanding,
  checkPeer,
  friendBlockReason,
  groupBlockReason,
  isMuteActive,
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

/**
 * Covers just the reasons that show a notice in the chat. Privacy and mute blocks have no entry,
 * as their codes are thrown directly.
 */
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
export class ChatSendBlockedError extends AppError<ChatSendErrorCode> {
  override name = 'ChatSendBlockedError';
  readonly data: { message: IMMessage };
  constructor(code: ChatSendErrorCode, message: IMMessage) {
    super(code, REASONS[code]);
    // The error gets a shallow copy marked as failed; the original is marked later, in the guard's
    // catch.
    this.data = { message: { ...message, status: 'fail' } };
  }
}

const isRefused = (error: unknown, code: number) =>
  error instanceof ChatError && error.code === code;

/** Whoever sent the message has been told already why it stays here. */
export const isRefusalTold = (error: unknown): boolean =>
  error instanceof ChatSendBlockedError ||
  isRefused(error, ERROR_CODE.SILENCED) ||
  isRefused(error, ERROR_CODE.TOO_OFTEN);

/** How the user hears of a refusal that leaves no notice in the chat. */
export interface SendGuardVoice {
  peerTakesNoMessages(): void;
  mutedInGroup(): void;
  mutedEverywhere(): void;
  tooOften(): void;
}
/**
 * Looked up at the moment of a refusal, so a replacement also counts for chat objects that are
 * guarded already.
 */
let voice: SendGuardVoice = {
  peerTakesNoMessages: () => showThemedAlert({ message: t('privacy.cannotMessagePeer') }),
  mutedInGroup: () => showThemedAlert({ message: t('chat.mutedCannotSend') }),
  mutedEverywhere: () =>
    showThemedAlert({
      message: t('failure.silenced'),
      buttons: [
        { text: t('common.confirm'), style: 'cancel' },
        {
          text: t('appeal.header.helpFeedback'),
          onPress: () => navigationRef.navigate('HelpFeedback'),
        },
      ],
    }),
  tooOften: () => showToast({ type: 'info', text1: t('failure.tooOften') }),
};
export function setSendGuardVoice(next: SendGuardVoice): void {
  voice = next;
}

/**
 * Several messages sent in a row to a muted group raise one alert: after one at 10,000 ms, a try
 * at 11,000 ms is blocked silently and one at 11,500 ms alerts again.
 */
const MUTE_ALERT_PAUSE_MS = 1500;
let mutedToldAt = 0;

/** Greetings that this app sends between new friends, by their message's id, until they are sent. */
const ownGreetings = new Set<string>();

/** Lets one message reach somebody who is no friend yet. A mark in the message itself opens no door. */
export function allowOwnGreeting(messageID: string): void {
  ownGreetings.add(messageID);
}

/**
 * Returns never, so the callers go on only when there was no reason. The id joins type and
 * recipient, as 'C2C' and 'bo' give 'C2Cbo', and the notice is set before the throw ends
 * everything.
 */
function block(message: IMMessage, reason: ChatSendBlockReason): never {
  const conversationID: ChatSendGuardNotice['conversationID'] =
    message.conversationType + message.to;
  showChatSendGuardNotice(reason, conversationID);
  throw new ChatSendBlockedError(ERROR_CODES[reason], message);
}

/** The message waits in the list for another try, as any other that finds no line. */
const lineBroken = () => new ChatError(ERROR_CODE.OFFLINE, 'The chat service does not answer');

async function checkPerson(chat: IMChat, message: IMMessage): Promise<void> {
  // Skips the privacy rule as well as the friend check, and saves the request to the service.
  if (ownGreetings.has(message.ID)) return;
  const { friendship, takesMessages } = await checkPeer(chat, message.to);
  // Not a ChatSendBlockedError, so isRefusalTold stays false for it and no notice appears.
  if (friendship === 'offline') throw lineBroken();
  const reason = friendBlockReason(friendship);
  // Friendship comes before privacy: somebody who is no friend and takes no messages is reported
  // as no friend.
  if (reason) block(message, reason);
  if (takesMessages) return;
  voice.peerTakesNoMessages();
  throw new ChatSendBlockedError('VORNA_PRIVACY_MESSAGE_BLOCKED', message);
}

async function checkGroup(chat: IMChat, message: IMMessage): Promise<void> {
  const standing = await checkGroupStanding(chat, message.to);
  if (standing.state === 'offline') throw lineBroken();
  const reason = groupBlockReason(standing);
  if (reason) {
    // Asked only once there is a reason to block, so ordinary members cost no further request. A
    // dissolved group stays blocked even if it was open, and an open room also skips the mute
    // check below.
    if (reason !== 'group-dissolved' && (await isOpenRoom(chat, message.to))) return;
    block(message, reason);
  }
  // Only a member's standing has a muteUntil, so the state has to be tested first.
  if (standing.state !== 'member' || !isMuteActive(standing.muteUntil)) return;
  if (Date.now() - mutedToldAt >= MUTE_ALERT_PAUSE_MS) {
    mutedToldAt = Date.now();
    voice.mutedInGroup();
  }
  // Thrown even when the alert was held back; the pause limits the telling, not the block.
  throw new ChatSendBlockedError('VORNA_GROUP_MUTED', message);
}

/**
 * Holds the chat objects weakly, so being guarded doesn't keep an old one in memory.
 */
const guarded = new WeakSet<IMChat>();

/** Every message of a chat object passes here first; a failed one carries its reason. */
export function installSendGuards(chat: IMChat): void {
  // A second wrapper would run the checks twice and tell the user of one refusal twice.
  if (guarded.has(chat)) return;
  guarded.add(chat);
  const guard =
    (send: IMChat['sendMessage']): IMChat['sendMessage'] =>
    async (message) => {
      try {
        if (message.conversationType === TYPES.CONV_GROUP) await checkGroup(chat, message);
        else await checkPerson(chat, message);
        // Awaited here so that a rejection lands in the catch below; a bare return of the promise
        // would slip past it.
        const answer = await send(message);
        // Dropped only after success, so a greeting that failed can be sent again under the same
        // id.
        ownGreetings.delete(message.ID);
        return answer;
      } catch (error) {
        // Comes before the throw, so whoever catches the error finds the message marked already.
        // This holds for blocks and a broken line, too.
        annotateMessageSendError(message, error);
        if (isRefused(error, ERROR_CODE.SILENCED)) voice.mutedEverywhere();
        if (isRefused(error, ERROR_CODE.TOO_OFTEN)) voice.tooOften();
        throw error;
      }
    };
  // Bound because the guard calls it as a plain function, which would otherwise lose the chat
  // object as its this.
  chat.sendMessage = guard(chat.sendMessage.bind(chat));
  chat.resendMessage = guard(chat.resendMessage.bind(chat));
}

/** So that the message list can say why. */
export function annotateMessageSendError(message: IMMessage, error: unknown): void {
  const { code } = (error ?? {}) as { code?: number | string };
  // An error without a code leaves the field as it was; _error and the status are set in any case.
  if (code !== undefined) message._errorCode = code;
  message._error = error;
  message.status = 'fail';
}
