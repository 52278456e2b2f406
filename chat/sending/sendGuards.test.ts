/*
 * Runs messages through guarded chat objects and checks what reaches the service, what the message
 * looks like afterwards and what the user is told. A fake chat answers the lookups by the
 * recipient's id, so the recipient alone picks the case. The raw send mock is handed out beside
 * the chat and counts only what gets past the guard. Notices land in the shared store and spoken
 * refusals in one list; both are emptied before a test, as the module state behind them outlives
 * it.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { IMChat } from '@/platform/im/client/chat.types';
import { ChatError } from '@/platform/im/client/chatError';
import { ERROR_CODE } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models';
import { allowOwnGreeting, installSendGuards, setSendGuardVoice } from './sendGuards';
import { chatSendGuardNotice, clearChatSendGuardNotice } from './sendGuardNotice';

const HOUR = 3600;
const now = () => Math.floor(Date.now() / 1000);
/**
 * The record travels as JSON text in a profile field, so the check has to parse it; 'off' for
 * whoCanMessage is what keeps Cy's messages back.
 */
const privacy = (whoCanMessage: string) => {
  const record = { v: 1, whoCanMessage, whoCanAddFriend: 'off', whoCanInviteToGroup: 'off' };
  return [{ key: 'Tag_Profile_Custom_Privacy', value: JSON.stringify(record) }];
};

/** Ann is a friend, Bo is not, Cy takes no messages, the line breaks before Far is asked for; "mute" and "calm" are groups, "gone" was one. */
function chatObject() {
  // One mock stands behind both sending and resending, so its call count covers either way out.
  const send = vi.fn(async (message: IMMessage) => ({ code: 0 as const, data: { message } }));
  const chat = {
    getMyUserID: () => 'me',
    sendMessage: send,
    resendMessage: send,
    checkFriend: async ({ userIDList: [userID] }: { userIDList: string[] }) => {
      // The rejection carries the offline code, which must end as a plain ChatError and not as a
      // verdict about friendship.
      if (userID === 'far') throw new ChatError(ERROR_CODE.OFFLINE, 'no line');
      const relation = userID === 'bo' ? 'CheckResult_Type_AWithB' : 'CheckResult_Type_BothWay';
      return { data: { successUserIDList: [{ relation }] } };
    },
    getUserProfile: async ({ userIDList: [userID] }: { userIDList: string[] }) => ({
      data: [{ userID, profileCustomField: userID === 'cy' ? privacy('off') : [] }],
    }),
    getGroupMemberProfile: async ({ groupID }: { groupID: string }) => {
      if (groupID === 'gone') throw Object.assign(new Error('gone'), { code: 10010 });
      // Times are in whole seconds: "mute" ends 3600 seconds from now and still holds, while
      // "calm" ended 3600 seconds ago and blocks nothing.
      const muteUntil = groupID === 'mute' ? now() + HOUR : now() - HOUR;
      return { data: { memberList: groupID === 'left' ? [] : [{ userID: 'me', muteUntil }] } };
    },
  } as unknown as IMChat;
  installSendGuards(chat);
  // The second call must change nothing. A double wrapper would report one refusal twice, and the
  // refusal test below expects a single entry.
  installSendGuards(chat);
  return { chat, send };
}

const message = (to: string, more: Partial<IMMessage> = {}) =>
  ({
    ID: `to-${to}`,
    to,
    conversationType: ['mute', 'calm', 'gone', 'left'].includes(to) ? 'GROUP' : 'C2C',
    status: 'unSend',
    cloudCustomData: '',
    ...more,
  }) as IMMessage;

const told: string[] = [];
beforeEach(() => {
  // Emptied in place, because the voice set below pushes into this same array.
  told.length = 0;
  clearChatSendGuardNotice();
  setSendGuardVoice({
    peerTakesNoMessages: () => told.push('privacy'),
    mutedInGroup: () => told.push('muted'),
    mutedEverywhere: () => told.push('silenced'),
    tooOften: () => told.push('too often'),
  });
});

describe('send guards', () => {
  it.each([
    ['ann', 'sent', undefined],
    ['administrator', 'sent', undefined],
    ['bo', 'VORNA_NOT_FRIEND', { reason: 'not-friend', conversationID: 'C2Cbo' }],
    ['cy', 'VORNA_PRIVACY_MESSAGE_BLOCKED', undefined],
    ['far', 'The chat service does not answer', undefined],
    ['calm', 'sent', undefined],
    ['mute', 'VORNA_GROUP_MUTED', undefined],
    ['left', 'VORNA_NOT_IN_GROUP', { reason: 'not-in-group', conversationID: 'GROUPleft' }],
    ['gone', 'VORNA_GROUP_DISSOLVED', { reason: 'group-dissolved', conversationID: 'GROUPgone' }],
  ])('a message to %s: %s', async (to, outcome, notice) => {
    const { chat, send } = chatObject();
    const outgoing = message(to);
    const result = await chat.sendMessage(outgoing).then(
      () => 'sent',
      (error: Error) => error.message,
    );
    expect(result).toBe(outcome);
    // A blocked message must stop before the service is called, not merely fail afterwards.
    expect(send).toHaveBeenCalledTimes(outcome === 'sent' ? 1 : 0);
    // The guard marks the very object it was given, so the test looks at outgoing and not at the
    // copy inside the error.
    expect(outgoing.status).toBe(outcome === 'sent' ? 'unSend' : 'fail');
    // Only a missing friendship or group standing leaves a notice. Privacy, a mute and a broken
    // line must leave the store empty.
    if (notice) expect(chatSendGuardNotice.get()).toMatchObject(notice);
    else expect(chatSendGuardNotice.get()).toBeNull();
  });

  it("lets only the app's own greeting reach somebody who is no friend yet", async () => {
    const { chat, send } = chatObject();
    const cloudCustomData = JSON.stringify({ vornaFriendshipGreeting: 'intro' });
    // The id here is "to-bo", which nobody has allowed, so the greeting mark in the custom data
    // doesn't help.
    await expect(chat.sendMessage(message('bo', { cloudCustomData }))).rejects.toThrow();
    allowOwnGreeting('hello');
    // Same person and same mark, but now the id is the one allowed above; the single send counted
    // below is this one.
    await chat.sendMessage(message('bo', { ID: 'hello', cloudCustomData }));
    expect(send).toHaveBeenCalledOnce();
  });

  it.each([
    [ERROR_CODE.SILENCED, 'silenced'],
    [ERROR_CODE.TOO_OFTEN, 'too often'],
  ])('says why the service has refused a message: %s', async (code, reason) => {
    const { chat, send } = chatObject();
    // Ann passes the checks, so this refusal comes from the service itself and takes the other
    // path through the guard's catch.
    send.mockRejectedValueOnce(new ChatError(code, 'refused'));
    const outgoing = message('ann');
    await expect(chat.sendMessage(outgoing)).rejects.toThrow();
    expect([told, outgoing.status]).toEqual([[reason], 'fail']);
  });
});
