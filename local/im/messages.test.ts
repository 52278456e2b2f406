import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import type { Audience } from './privacy';
import { startTestService, textTo, type TestService } from './testService';

let service: TestService;
let anna: string;
let bo: string;

beforeAll(async () => {
  service = await startTestService();
});
afterAll(() => service.end());
beforeEach(() => {
  [anna, bo] = [service.person('Anna'), service.person('Bo')];
});

const listOf = (user: string) => service.im.as(user, 'getConversations', null);
const page = (user: string, peer: string, count = 20, before?: number) =>
  service.im.as(user, 'getMessages', { conversationID: `C2C${peer}`, count, before });
const texts = (user: string, peer: string) =>
  page(user, peer).messageList.map(({ payload }) => 'text' in payload && payload.text);
const allow = (user: string, whoCanMessage: Audience, whoCanInviteToGroup: Audience = 'everyone') =>
  service.im.as(user, 'updateMyProfile', {
    profileCustomField: [
      {
        key: 'Tag_Profile_Custom_Privacy',
        value: JSON.stringify({
          v: 1,
          whoCanMessage,
          whoCanAddFriend: 'everyone',
          whoCanInviteToGroup,
        }),
      },
    ],
  });

it('a second try is the same message, and nobody can take its id', () => {
  const message = textTo(bo, 'once', 'the-id');
  const first = service.im.as(anna, 'sendMessage', message);
  expect(service.im.as(anna, 'sendMessage', message)).toEqual(first);
  expect(texts(bo, anna)).toEqual(['once']);
  expect(() => service.im.as(bo, 'sendMessage', textTo(anna, 'mine now', 'the-id'))).toThrow();
});

it.each<[Audience, boolean, boolean]>([
  ['everyone', false, true],
  ['friends', false, false],
  ['friends', true, true],
  ['off', true, false],
])('who hears from "%s" and a friend (%s): reached %s', (audience, isFriend, isReached) => {
  allow(bo, audience);
  if (isFriend) service.im.people.requestFriend(anna, bo);
  const send = () => service.im.as(anna, 'sendMessage', textTo(bo, 'hi'));
  if (isReached) expect(send).not.toThrow();
  else expect(send).toThrow(expect.objectContaining({ code: 20009 }));
  const greeting = {
    ...textTo(bo, 'friends!'),
    cloudCustomData: '{"vornaFriendshipGreeting":"intro"}',
  };
  const greet = () => service.im.as(anna, 'sendMessage', greeting);
  if (isFriend || isReached) expect(greet).not.toThrow();
  else expect(greet).toThrow();
});

it('nobody is brought into a group against their will', () => {
  allow(bo, 'everyone', 'friends');
  const group = { name: 'Trip', type: 'Private' as const, memberList: [{ userID: bo }] };
  const { groupID, memberCount } = service.im.as(anna, 'createGroup', group);
  expect(memberCount).toBe(1);
  const invite = () => service.im.as(anna, 'addMembers', { groupID, userIDList: [bo] });
  expect(invite().failureUserIDList).toEqual([bo]);
  service.im.people.requestFriend(anna, bo);
  expect(invite().successUserIDList).toEqual([bo]);
});

it('a recalled message says nothing any more, in the chat and in the list', () => {
  const { ID } = service.im.as(anna, 'sendMessage', textTo(bo, 'a secret'));
  service.im.as(anna, 'revokeMessage', { ID, conversationID: `C2C${bo}` });
  expect(JSON.stringify([page(bo, anna), listOf(bo)])).not.toContain('secret');
  const search = { keywordList: ['secret'], matchAll: false };
  expect(service.im.as(bo, 'searchMessages', search).totalCount).toBe(0);
});

it.each(['say "hi"', 'C:\\new', '50% off', '上海', 'MEET', 'a\nb'])(
  'finds %j as it was typed',
  (word) => {
    for (const text of [`Please ${word} today`, 'say hi, 501 off, C: new, shang hai']) {
      service.im.as(anna, 'sendMessage', textTo(bo, text));
    }
    service.im.as(anna, 'sendMessage', textTo(bo, 'Let us meet'));
    const request = { keywordList: [word], matchAll: false, conversationID: `C2C${anna}` };
    const { totalCount, found } = service.im.as(bo, 'searchMessages', request);
    expect(totalCount).toBe(word === 'MEET' ? 2 : 1);
    expect(found[0]?.messageList).toHaveLength(totalCount);
  },
);

it('what the system writes in my name leaves my unread messages unread', () => {
  service.im.sendText(bo, anna, 'one');
  service.im.sendText(bo, anna, 'two');
  service.im.sendCustom({ user: bo }, { elemType: 'redpacket' }, { from: anna });
  expect([listOf(anna)[0]?.unreadCount, listOf(bo)[0]?.unreadCount]).toEqual([2, 1]);
  service.im.as(anna, 'sendMessage', textTo(bo, 'an answer'));
  expect([listOf(anna)[0]?.unreadCount, listOf(bo)[0]?.unreadCount]).toEqual([0, 2]);
});

it('pages end exactly where the history does, deleted messages or not', () => {
  const IDs = ['a', 'b', 'c', 'd', 'e'].map(
    (text) => service.im.as(anna, 'sendMessage', textTo(bo, text)).ID,
  );
  service.im.as(anna, 'deleteMessages', { conversationID: `C2C${bo}`, IDs: IDs.slice(0, 1) });
  expect(page(anna, bo, 4).isCompleted).toBe(true);
  expect(page(bo, anna, 4).isCompleted).toBe(false);
  expect(page(bo, anna, 4, 2)).toMatchObject({ isCompleted: true, messageList: [{ sequence: 1 }] });
  service.im.as(bo, 'clearHistory', { conversationID: `C2C${anna}` });
  expect(page(bo, anna)).toEqual({ isCompleted: true, messageList: [] });
});

it('notifies who is away, unless they want their quiet', async () => {
  const notified: string[] = [];
  const stop = service.im.onUndelivered(({ user, message }) => {
    if ('text' in message.payload)
      notified.push(`${user === bo ? 'Bo' : '?'} ${message.payload.text}`);
  });
  const say = (text: string) => service.im.as(anna, 'sendMessage', textTo(bo, text));
  const quiet = (option: 0 | 2) =>
    service.im.as(bo, 'setReceiveOption', { option, startSecond: 0, duration: 86_400 });
  const conversationIDList = [`C2C${anna}`];
  say('away');
  quiet(2);
  say('all quiet');
  quiet(0);
  service.im.as(bo, 'setRemindType', { conversationIDList, messageRemindType: 'AcceptNotNotify' });
  say('muted');
  service.im.as(bo, 'setRemindType', { conversationIDList, messageRemindType: 'AcceptAndNotify' });
  await (
    await service.line(bo, 'phone')
  ).login;
  say('here');
  stop();
  expect(notified).toEqual(['Bo away']);
});

it('a room for whoever is there passes messages on and keeps none', async () => {
  const room = { name: 'Live', type: 'AVChatRoom' as const, groupID: 'live' };
  service.im.as(anna, 'createGroup', room);
  service.im.as(bo, 'joinGroup', { groupID: 'live' });
  const phone = await service.line(bo, 'phone');
  await phone.login;
  const message = { ...textTo('live', 'hello room'), conversationType: 'GROUP' as const };
  service.im.as(anna, 'sendMessage', message);
  await expect.poll(() => phone.events('messages')).toHaveLength(1);
  const history = service.im.as(bo, 'getMessages', { conversationID: 'GROUPlive' });
  expect(history.messageList).toEqual([]);
});
