/*
 * Checks which remind settings let a new message notify while the app is out of sight. Each case
 * stores a chat with two unread messages, starts watching, then stores it with three and counts
 * the notifications.
 */
import { expect, it, vi } from 'vitest';
import { StoreName, TYPES } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import { allowNotifications, notifyOfNewMessages } from './messageNotifications';

/**
 * The last sequence grows with the unread count: 12 for two, 13 for three. One new message thus
 * leaves 12 as the limit, so a mention at 13 is new and one at 11 is old. The time lies nine
 * seconds ahead, so the message counts as later than the watching.
 */
const list = (messageRemindType: string, unreadCount: number, mentioned: number[]) => {
  const lastMessage = { lastTime: Date.now() / 1000 + 9, lastSequence: 10 + unreadCount };
  const groupAtInfoList = mentioned.map((sequence) => ({ sequence }));
  const chat = { conversationID: 'GROUPtea', messageRemindType, unreadCount };
  TUIStore.update(StoreName.CONV, 'conversationList', [
    { ...chat, lastMessage, groupAtInfoList } as never,
  ]);
};

it.each([
  ['all messages', TYPES.MSG_REMIND_ACPT_AND_NOTE, [], true],
  ['none', TYPES.MSG_REMIND_ACPT_NOT_NOTE, [13], false],
  ['mentions, which is none', 'AcceptNotNotifyExceptAt', [], false],
  ['mentions, which was an earlier one', 'AcceptNotNotifyExceptAt', [11], false],
  ['mentions, which it is', 'AcceptNotNotifyExceptAt', [11, 13], true],
])('in the background, a chat notifies of %s', (_what, remindType, mentioned, isShown) => {
  allowNotifications(true);
  list(remindType, 2, mentioned.slice(0, 1));
  const show = vi.fn();
  const end = notifyOfNewMessages({ isOutOfSight: () => true, show });
  // Forgets what the first list may have shown; only the third message is counted.
  show.mockClear();
  list(remindType, 3, mentioned);
  expect(show).toHaveBeenCalledTimes(isShown ? 1 : 0);
  end();
  allowNotifications(false);
  TUIStore.update(StoreName.CONV, 'conversationList', []);
});
