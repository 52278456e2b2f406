import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { ChatError } from '@/platform/im/client/chatError';
import { EVENT, StoreName, TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';
import { createImWorld, type ImWorld, type Phone } from './im/imWorld';

let world: ImWorld;
let anna: Phone;
let bo: Phone;
const toBo = () => `C2C${bo.id}`;
const toAnna = () => `C2C${anna.id}`;

beforeAll(async () => {
  world = await createImWorld();
});
afterAll(() => world.end());
beforeEach(async () => {
  [anna, bo] = await Promise.all([world.phone('Anna'), world.phone('Bo')]);
});

it('a text reaches a peer never written to, with badge, preview and place at the top', async () => {
  await anna.open(toBo());
  const sent = anna.say('hello [TUIEmoji_Smile]');
  expect(anna.shown()).toEqual(['hello [TUIEmoji_Smile] (unSend)']);
  await sent;
  expect(anna.shown()).toEqual(['hello [TUIEmoji_Smile]']);

  await expect.poll(() => bo.conversation(toAnna())?.unreadCount).toBe(1);
  const row = bo.conversation(toAnna());
  expect([row?.getShowName(), row?.getLastMessage('text')]).toEqual(['Anna', 'hello 🙂']);

  await bo.open(toAnna());
  expect(bo.shown()).toEqual(['hello [TUIEmoji_Smile]']);
  expect(bo.conversation(toAnna())?.unreadCount).toBe(0);
  await expect.poll(() => anna.messages()[0]?.isPeerRead).toBe(true);

  // A message that arrives in the open chat counts as read at once.
  await anna.say('again');
  await expect.poll(() => anna.messages()[1]?.isPeerRead).toBe(true);
  const { data } = await bo.chat.getConversationList();
  expect(data.conversationList.map((one) => one.unreadCount)).toEqual([0]);
});

it.each<{ kind: string; send(to: Phone): Promise<unknown>; arrives: Partial<IMMessage> }>([
  {
    kind: 'a sticker',
    send: ({ chatService }) =>
      chatService.sendFaceMessage({ payload: { index: 1, data: 'vo-hello' } }),
    arrives: { type: TYPES.MSG_FACE, payload: { index: 1, data: 'vo-hello' } },
  },
  {
    kind: 'a card with data of its own',
    send: ({ chatService }) =>
      chatService.sendCustomMessage({
        payload: { data: '{"businessID":"x"}', description: 'A card' },
        cloudCustomData: '{"mine":1}',
      }),
    arrives: {
      type: TYPES.MSG_CUSTOM,
      payload: { data: '{"businessID":"x"}', description: 'A card', extension: '' },
      cloudCustomData: '{"mine":1}',
    },
  },
  {
    kind: 'a place',
    send: async ({ chat }) =>
      chat.sendMessage(
        chat.createLocationMessage({
          to: bo.id,
          conversationType: TYPES.CONV_C2C,
          payload: { description: 'Pier', latitude: 1, longitude: 2 },
        }),
      ),
    arrives: {
      type: TYPES.MSG_LOCATION,
      payload: { description: 'Pier', latitude: 1, longitude: 2 },
    },
  },
])('$kind arrives as it was sent', async ({ send, arrives }) => {
  const heard = bo.hear(EVENT.MESSAGE_RECEIVED);
  await anna.open(toBo());
  await send(anna);
  await expect.poll(() => heard[0]?.data[0]).toMatchObject({ ...arrives, from: anna.id });
  expect(anna.messages()).toHaveLength(1);
});

const file = (text: string, type: string, name: string) => ({
  uri: `data:${type},${text}`,
  type,
  name,
  fileSize: text.length,
  width: 40,
  height: 30,
  duration: 6000,
});
it.each([
  { send: 'sendImageMessage', file: file('pixels', 'image/png', 'a.png') },
  { send: 'sendVideoMessage', file: file('film', 'video/mp4', 'b.mp4') },
  { send: 'sendAudioMessage', file: file('voice', 'audio/mp4', 'c.m4a') },
  { send: 'sendFileMessage', file: file('words', 'text/plain', 'd.txt') },
] as const)('$send hands the bytes to the peer for good', async ({ send, file }) => {
  await anna.open(toBo());
  await bo.open(toAnna());
  const progress: (number | undefined)[] = [];
  anna.store.watch(StoreName.CHAT, { messageList: ([one]) => progress.push(one?.progress) });
  await anna.chatService[send]({ payload: { file } });
  expect(progress).toContain(0.5);

  await expect.poll(() => bo.messages()).toHaveLength(1);
  const content = bo.messages()[0]?.getMessageContent();
  const url = content && 'url' in content ? content.url : '';
  expect(url).toMatch(/^http/);
  expect(await (await fetch(url)).text()).toBe(file.uri.split(',')[1]);
});

it('an answer carries the quoted message, but not the words that were taken back meanwhile', async () => {
  await anna.open(toBo());
  await anna.say('where?');
  const [answers] = anna.messages();
  await anna.chatService.sendTextMessage({ payload: { text: 'here' }, answers });
  await answers?.revokeMessage();
  await anna.chatService.sendTextMessage({ payload: { text: 'there' }, answers });
  const quoted = anna
    .messages()
    .slice(1)
    .map((one) => JSON.parse(one.cloudCustomData) as unknown);
  expect(quoted).toMatchObject([
    { messageReply: { messageID: answers?.ID, messageAbstract: 'where?', messageType: 1 } },
    { messageReply: { messageID: answers?.ID, messageAbstract: '' } },
  ]);
});

it('a recalled message is gone for both, and only its sender may take it back', async () => {
  await anna.open(toBo());
  await bo.open(toAnna());
  await anna.say('oops');
  await expect.poll(() => bo.shown()).toEqual(['oops']);
  await expect(bo.messages()[0]?.revokeMessage()).rejects.toThrow();
  await anna.messages()[0]?.revokeMessage();
  expect(anna.messages()[0]).toMatchObject({ isRevoked: true, revoker: anna.id });
  await expect.poll(() => bo.messages()[0]?.isRevoked).toBe(true);
  await expect.poll(() => bo.conversation(toAnna())?.lastMessage?.isRevoked).toBe(true);
});

it('a deleted message is gone for one side, also after reading the page again', async () => {
  await anna.open(toBo());
  await anna.say('one');
  await anna.say('two');
  await anna.messages()[0]?.deleteMessage();
  expect(anna.shown()).toEqual(['two']);
  const { data } = await anna.chat.getMessageList({ conversationID: toBo() });
  expect(data.messageList).toHaveLength(1);
  await bo.open(toAnna());
  expect(bo.shown()).toEqual(['one', 'two']);
  await bo.chatService.clearHistoryMessage(toAnna());
  await expect.poll(() => bo.shown()).toEqual([]);
});

it('forwards one message alone and several as one that opens', async () => {
  await anna.open(toBo());
  await anna.say('first');
  await anna.say('second');
  const target = { to: bo.id, conversationType: TYPES.CONV_C2C } as const;
  const sources = anna.messages().map((message) => message.getMessage());
  const [first] = sources;
  if (!first) throw new Error('nothing to forward');
  await anna.chat.sendMessage(anna.chat.createForwardMessage({ ...target, payload: first }));
  const together = { title: 'Chat', abstractList: ['a'], compatibleText: 'b' };
  await anna.chat.sendMessage(
    anna.chat.createMergerMessage({ ...target, payload: { ...together, messageList: sources } }),
  );
  await bo.open(toAnna());
  expect(bo.shown()).toEqual(['first', 'second', 'first', TYPES.MSG_MERGER]);
  const merged = bo.messages()[3]?.getMessage();
  const inside = merged && (await bo.chat.downloadMergerMessage(merged)).data.messageList;
  expect(inside?.map(({ payload }) => payload)).toEqual([{ text: 'first' }, { text: 'second' }]);
});

it('pages back through a long history without holes, and finds words in it', async () => {
  await world.ask('flood', anna.id, bo.id, 130);
  await bo.open(toAnna());
  expect(bo.store.getData(StoreName.CHAT, 'isCompleted')).toBe(false);
  const pages = vi.spyOn(bo.chat, 'getMessageList');
  await Promise.all([bo.chatService.getMessageList(), bo.chatService.getMessageList()]);
  expect(pages).toHaveBeenCalledOnce();

  const found = await bo.chat.searchCloudMessages({
    conversationID: toAnna(),
    keywordList: ['17'],
    cursor: '0',
  });
  const hit = found.data.searchResultList[0]?.messageList.find(
    ({ payload }) => 'text' in payload && payload.text === '17',
  );
  const { ID = '', sequence } = hit ?? {};
  // A card from far back may stand in the list already; the jump still leaves no hole.
  const first = await bo.chat.getMessageList({ conversationID: toAnna(), nextReqMessageID: '3' });
  bo.chatService.show(first.data.messageList);
  expect(bo.shown().slice(0, 2)).toEqual(['1', '2']);
  await bo.chatService.locate({ conversationID: toAnna(), ID, sequence });
  expect(bo.store.getMessageModel(ID)).toBeDefined();
  const numbers = bo.shown().slice(2).map(Number);
  expect(numbers).toEqual(numbers.map((_, at) => (numbers[0] ?? 0) + at));
  expect([numbers.includes(17), numbers.at(-1)]).toEqual([true, 130]);

  while (!bo.store.getData(StoreName.CHAT, 'isCompleted')) await bo.chatService.getMessageList();
  expect(bo.shown()).toHaveLength(130);
});

it('a page that fails once is asked for again, so that no chat opens empty', async () => {
  await world.ask('flood', anna.id, bo.id, 3);
  await expect.poll(() => bo.conversation(toAnna())?.unreadCount).toBe(3);
  const read = vi.spyOn(bo.chat, 'getMessageList');
  read.mockRejectedValueOnce(new ChatError(500, 'Busy'));
  await bo.open(toAnna());
  expect(bo.shown()).toEqual(['1', '2', '3']);
  expect(read).toHaveBeenCalledTimes(2);
});

it.each(['engine', 'screen'])(
  'a chat whose newest page is refused stays unread until the %s has it',
  async (reader) => {
    await world.ask('flood', anna.id, bo.id, 1);
    const kept = await bo.chat.getMessageList({ conversationID: toAnna() });
    await world.ask('flood', anna.id, bo.id, 2);
    await expect.poll(() => bo.conversation(toAnna())?.unreadCount).toBe(3);
    const read = vi.spyOn(bo.chat, 'getMessageList');
    read.mockRejectedValue(new ChatError(500, 'Busy'));
    // What the device has kept of it are older ones.
    bo.chatService.restore(toAnna(), kept.data.messageList);
    await bo.conversationService.switchConversation(toAnna(), bo.conversation(toAnna()));
    // News of another chat changes nothing about it.
    const cleo = await world.phone('Cleo');
    await world.ask('flood', cleo.id, bo.id, 1);
    await expect.poll(() => bo.conversation(`C2C${cleo.id}`)?.unreadCount).toBe(1);
    expect([bo.shown(), bo.conversation(toAnna())?.unreadCount]).toEqual([['1'], 3]);
    read.mockRestore();
    if (reader === 'screen') await bo.chatService.align(toAnna());
    await expect.poll(bo.shown).toEqual(['1', '1', '2']);
    await expect.poll(() => bo.conversation(toAnna())?.unreadCount).toBe(0);
  },
);

it('a late page of one conversation never shows in the next', async () => {
  const cleo = await world.phone('Cleo');
  await world.ask('flood', bo.id, anna.id, 3);
  await world.ask('flood', cleo.id, anna.id, 2);
  const opening = [anna.open(toBo()), anna.open(`C2C${cleo.id}`)];
  await Promise.all(opening);
  expect(anna.store.getData(StoreName.CONV, 'currentConversationID')).toBe(`C2C${cleo.id}`);
  expect(anna.shown()).toEqual(['1', '2']);
  await expect(anna.open('C2Cnobody')).rejects.toMatchObject({ code: -100003 });
  await anna.open('');
  expect(anna.shown()).toEqual([]);
});

it('pins, mutes, marks and deletes conversations, each on one side only', async () => {
  const cleo = await world.phone('Cleo');
  await world.ask('flood', bo.id, anna.id, 1);
  await world.ask('flood', cleo.id, anna.id, 1);
  const order = () =>
    anna.store.getData(StoreName.CONV, 'conversationList').map((one) => one.getShowName());
  await expect.poll(order).toHaveLength(2);
  const row = () => anna.conversation(toBo());
  const other = anna.conversation(`C2C${cleo.id}`);
  await row()?.pinConversation();
  await expect.poll(order).toEqual(['Bo', 'Cleo']);
  expect(anna.conversation(`C2C${cleo.id}`)).toBe(other);
  await row()?.muteConversation();
  await expect.poll(() => row()?.messageRemindType).toBe(TYPES.MSG_REMIND_ACPT_NOT_NOTE);
  const mark = {
    conversationIDList: [toBo()],
    markType: TYPES.CONV_MARK_TYPE_UNREAD,
    enableMark: true,
  };
  await anna.chat.markConversation(mark);
  await expect.poll(() => row()?.markList).toEqual([TYPES.CONV_MARK_TYPE_UNREAD]);
  await anna.open(toBo());
  await expect.poll(() => row()?.markList).toEqual([]);
  await row()?.deleteConversation();
  await expect.poll(order).toEqual(['Cleo']);
  await bo.open(toAnna());
  expect(bo.shown()).toEqual(['1']);
});

it('a chat is deleted up to what its row showed, and with what its owner has just written there', async () => {
  await anna.open(toBo());
  await anna.say('old');
  await expect.poll(() => anna.conversation(toBo())?.lastMessage?.lastSequence).toBe(1);
  const row = anna.conversation(toBo());
  await anna.say('bye');
  await anna.open('');
  await row?.deleteConversation();
  await expect.poll(() => anna.conversation(toBo())).toBeUndefined();
  await bo.open(toAnna());
  await bo.say('wait');
  await row?.deleteConversation();
  await anna.open(toBo());
  expect(anna.shown()).toEqual(['wait']);
  // A row that an earlier version has kept doesn't know its newest message.
  await anna.conversationService.deleteConversation(toBo(), 0);
  expect(anna.shown()).toEqual([]);
});

it('call signals are told and kept nowhere', async () => {
  const heard = bo.hear(EVENT.MESSAGE_RECEIVED);
  await world.ask('signal', bo.id, { businessID: 'vorna_livekit_call' });
  await expect.poll(() => heard).toHaveLength(1);
  expect((await bo.chat.getConversationList()).data.conversationList).toEqual([]);
});

it('a long conversation that is opened again still leads back to its beginning', async () => {
  await world.ask('flood', bo.id, anna.id, 90);
  const readBack = async () => {
    while (!anna.store.getData(StoreName.CHAT, 'isCompleted')) {
      await anna.chatService.getMessageList();
    }
    return anna.messages().length;
  };
  await anna.open(toBo());
  expect(await readBack()).toBe(90);
  await anna.open('');
  await anna.open(toBo());
  expect(await readBack()).toBe(90);
});
