/*
 * Runs sendGuard against a small hand-made chat whose answers depend on the id asked for. For each
 * recipient it compares the outcome of the check, the notice kept for the conversation, and the
 * alerts and toasts shown. The notice and the recorded calls are shared by the cases and are
 * cleared before each one.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { IMChat } from '@/platform/im/client/chat.types';
import { ChatError } from '@/platform/im/client/chatError';
import { ERROR_CODE } from '@/platform/im/constants';
import { t } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import type { IMMessage } from '@/platform/im/models/messages';
import { allowOwnGreeting, sendGuard } from './sendGuard';
import { chatSendGuardNotice, clearChatSendGuardNotice } from './sendGuardNotice';

// Vitest lifts these calls above the imports, so the guard gets the mocked functions too and
// told() can read their calls.
vi.mock('@/foundation/ui/alerts/alerts');
vi.mock('@/foundation/ui/toasts/toasts');

const HOUR = 3600;
/**
 * In seconds, the unit in which muteUntil is compared.
 */
const now = () => Math.floor(Date.now() / 1000);
const privacy = (whoCanMessage: string) => {
  const record = { v: 1, whoCanMessage, whoCanAddFriend: 'off', whoCanInviteToGroup: 'off' };
  return [{ key: 'Tag_Profile_Custom_Privacy', value: JSON.stringify(record) }];
};

/** Ann is a friend, Bo is not, Cy takes no messages, the line breaks before Far is asked for; "mute" and "calm" are groups, "gone" was one. */
const chat = {
  getMyUserID: () => 'me',
  checkFriend: async ({ userIDList: [userID] }: { userIDList: string[] }) => {
    // Leads to the friendship "offline", for which there is no block reason, so the send fails
    // without a notice.
    if (userID === 'far') throw new ChatError(ERROR_CODE.OFFLINE, 'no line');
    // A one-way relation isn't enough: anything but both ways counts as not a friend.
    const relation = userID === 'bo' ? 'CheckResult_Type_AWithB' : 'CheckResult_Type_BothWay';
    return { data: { successUserIDList: [{ relation }] } };
  },
  getUserProfile: async ({ userIDList: [userID] }: { userIDList: string[] }) => ({
    data: [{ userID, profileCustomField: userID === 'cy' ? privacy('off') : [] }],
  }),
  getGroupMemberProfile: async ({ groupID }: { groupID: string }) => {
    if (groupID === 'gone') throw Object.assign(new Error('gone'), { code: 10010 });
    // In "calm" the mute ended an hour ago, which must not block. The member's id has to equal
    // getMyUserID, or the group would look like one that was left.
    const muteUntil = groupID === 'mute' ? now() + HOUR : now() - HOUR;
    return { data: { memberList: groupID === 'left' ? [] : [{ userID: 'me', muteUntil }] } };
  },
} as unknown as IMChat;

const message = (to: string, more: Partial<IMMessage> = {}) =>
  ({
    ID: `to-${to}`,
    to,
    conversationType: ['mute', 'calm', 'gone', 'left'].includes(to) ? 'GROUP' : 'C2C',
    status: 'unSend',
    cloudCustomData: '',
    ...more,
  }) as IMMessage;

beforeEach(() => {
  vi.clearAllMocks();
  clearChatSendGuardNotice();
});

/** The texts of all alerts and toasts. */
const told = () => [
  ...vi.mocked(showThemedAlert).mock.calls.map(([{ message }]) => message),
  ...vi.mocked(showToast).mock.calls.map(([{ text1 }]) => text1),
];

describe('what may be sent', () => {
  // Bo, left and gone set the notice and show no alert; cy and mute show an alert and set no
  // notice. The check of both below makes sure that nobody is told twice.
  it.each([
    ['ann', 'sent', undefined],
    ['administrator', 'sent', undefined],
    ['bo', 'VORNA_NOT_FRIEND', { reason: 'not-friend', conversationID: 'C2Cbo' }],
    ['cy', 'VORNA_PRIVACY_MESSAGE_BLOCKED', undefined, 'This user is not accepting messages.'],
    ['far', 'The chat service does not answer', undefined],
    ['calm', 'sent', undefined],
    ['mute', 'VORNA_GROUP_MUTED', undefined, 'You are muted and cannot send messages'],
    ['left', 'VORNA_NOT_IN_GROUP', { reason: 'not-in-group', conversationID: 'GROUPleft' }],
    ['gone', 'VORNA_GROUP_DISSOLVED', { reason: 'group-dissolved', conversationID: 'GROUPgone' }],
  ])('a message to %s: %s', async (to, outcome, notice?: object, alert?: string) => {
    // Turns a refusal into its message, so that one comparison covers sent and refused.
    const result = await sendGuard.check(chat, message(to)).then(
      () => 'sent',
      (error: Error) => error.message,
    );
    expect(result).toBe(outcome);
    if (notice) expect(chatSendGuardNotice.get()).toMatchObject(notice);
    else expect(chatSendGuardNotice.get()).toBeNull();
    expect(told()).toEqual(alert ? [alert] : []);
  });

  it("lets only the app's own greeting reach somebody who takes no messages", async () => {
    const cloudCustomData = JSON.stringify({ vornaFriendshipGreeting: 'intro' });
    // The greeting mark in the message data isn't enough by itself, since a sender could write it.
    // The same data passes once its ID, "hello", has been announced by allowOwnGreeting.
    await expect(sendGuard.check(chat, message('cy', { cloudCustomData }))).rejects.toThrow();
    allowOwnGreeting('hello');
    await sendGuard.check(chat, message('cy', { ID: 'hello', cloudCustomData }));
  });

  it.each([
    [ERROR_CODE.SILENCED, 'failure.silenced'],
    [ERROR_CODE.TOO_OFTEN, 'failure.tooOften'],
  ] as const)('says why the service has refused a message: %s', (code, reason) => {
    // Expects exactly one text, so a refusal told by both an alert and a toast would fail here.
    sendGuard.onFailed(new ChatError(code, 'refused'));
    expect(told()).toEqual([t(reason)]);
  });
});
