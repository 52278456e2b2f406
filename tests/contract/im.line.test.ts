import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { delay } from '@/foundation/flow/withTimeout';
import { ChatError } from '@/platform/im/client/chatError';
import { EVENT, StoreName, TYPES } from '@/platform/im/constants';
import { createSlowLine } from './im/slowLine';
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

it('what is written offline waits, and arrives once and in order', async () => {
  await anna.open(toBo());
  const states = anna.hear(EVENT.NET_STATE_CHANGE);
  anna.goOffline();
  await expect.poll(() => anna.chat.isReady()).toBe(false);
  const sends = ['one', 'two', 'three'].map((text) => anna.say(text));
  expect(anna.shown()).toEqual(['one (unSend)', 'two (unSend)', 'three (unSend)']);
  // Impatient fingers: a second try of the same message.
  const [first] = anna.messages();
  const again = first?.resendMessage();
  anna.goOnline();
  await Promise.all([...sends, again]);
  expect(anna.shown()).toEqual(['one', 'two', 'three']);
  await bo.open(toAnna());
  expect(bo.shown()).toEqual(['one', 'two', 'three']);
  expect(states.map(({ data }) => data.state)).toEqual([
    TYPES.NET_STATE_CONNECTING,
    TYPES.NET_STATE_CONNECTED,
  ]);
});

it('a change whose answer was lost is made once, and waits for the line instead of failing', async () => {
  await bo.open(toAnna());
  await bo.say('old');
  await anna.open(toBo());
  anna.goOfflineAfter('clearHistory');
  let isSettled = false;
  const clearing = anna.chat.clearHistoryMessage(toBo()).finally(() => (isSettled = true));
  await expect.poll(() => anna.chat.isReady()).toBe(false);
  await bo.say('new');
  // The service forgets nothing of it when it is started anew.
  await world.kill();
  await world.start();
  expect(isSettled).toBe(false);
  anna.goOnline();
  await clearing;
  await expect.poll(() => anna.shown()).toEqual(['new']);
});

it('who clears a chat without a line means what was there, not what comes until it is back', async () => {
  await bo.open(toAnna());
  await bo.say('old');
  await anna.chatService.align(toBo());
  await expect.poll(() => anna.conversation(toBo())?.unreadCount).toBe(1);
  anna.goOffline();
  const clearing = anna.chat.clearHistoryMessage(toBo());
  await bo.say('new');
  anna.goOnline();
  await clearing;
  const { data } = await anna.chat.getConversationProfile(toBo());
  expect(data.conversation.unreadCount).toBe(1);
  await anna.open(toBo());
  expect(anna.shown()).toEqual(['new']);
});

it.each([
  ['goes for good where nothing has come since', []],
  ['leaves what has come since', ['new']],
])('the row of an emptied chat, deleted while the app still connects, %s', async (_, since) => {
  await bo.open(toAnna());
  await bo.say('old');
  await anna.chat.clearHistoryMessage(toBo());
  await anna.open(toBo());
  await bo.say('deleted alone');
  await expect.poll(() => anna.messages().length).toBe(1);
  await anna.messages()[0]?.deleteMessage();
  const next = await world.phone(anna.credentials);
  const row = () => next.conversation(toBo());
  next.goOffline();
  await expect.poll(() => next.chat.isReady()).toBe(false);
  const deleting = row()?.deleteConversation();
  for (const text of since) await bo.say(text);
  next.goOnline();
  await deleting;
  await expect.poll(() => row() !== undefined).toBe(since.length > 0);
  await next.open(toBo());
  expect(next.shown()).toEqual(since);
});

it('who deletes the row of an emptied chat keeps what comes while they are asked', async () => {
  await bo.open(toAnna());
  await bo.say('old');
  await expect.poll(() => anna.conversation(toBo())?.unreadCount).toBe(1);
  await anna.chat.clearHistoryMessage(toBo());
  await expect.poll(() => anna.conversation(toBo())?.unreadCount).toBe(0);
  const asked = anna.conversation(toBo());
  await bo.say('new');
  await expect.poll(() => anna.conversation(toBo())?.unreadCount).toBe(1);
  await asked?.deleteConversation();
  await anna.open(toBo());
  expect(anna.shown()).toEqual(['new']);
});

it('what is deleted while it waits for a line never arrives', async () => {
  await anna.open(toBo());
  anna.goOffline();
  await expect.poll(() => anna.chat.isReady()).toBe(false);
  const sends = ['regretted', 'meant'].map((text) => anna.say(text));
  await anna.messages()[0]?.deleteMessage();
  anna.goOnline();
  expect(await Promise.allSettled(sends)).toMatchObject([{ status: 'rejected' }, {}]);
  await bo.open(toAnna());
  expect(bo.shown()).toEqual(['meant']);
  expect(anna.shown()).toEqual(['meant']);
});

it('a chat that only the device remembers opens without a line, and fills when it is back', async () => {
  anna.goOffline();
  await expect.poll(() => anna.chat.isReady()).toBe(false);
  await world.ask('flood', bo.id, anna.id, 2);
  const { conversation } = (await bo.chat.getConversationProfile(toAnna())).data;
  const kept = anna.store.conversationOf({ ...conversation, conversationID: toBo() });
  const opening = anna.conversationService.switchConversation(toBo(), kept);
  expect(anna.store.getData(StoreName.CONV, 'currentConversation')).toBe(kept);
  anna.goOnline();
  await opening;
  await expect.poll(() => anna.shown()).toEqual(['1', '2']);
  const open = () => anna.store.getData(StoreName.CONV, 'currentConversation');
  await expect.poll(() => open()?.getShowName()).toBe('Bo');
});

it('what the device has kept of a chat shows without a line, and is put right when it is back', async () => {
  await anna.open(toBo());
  for (const text of ['one', 'regretted', 'three']) await anna.say(text);
  const { data } = await bo.chat.getMessageList({ conversationID: toAnna() });
  const kept = JSON.parse(JSON.stringify(data.messageList)) as typeof data.messageList;
  await bo.destroy();
  const late = await world.phone(bo.credentials);
  late.goOffline();
  await expect.poll(() => late.chat.isReady()).toBe(false);
  await anna.messages()[1]?.revokeMessage();
  await world.ask('flood', anna.id, bo.id, 60);
  late.chatService.restore(toAnna(), kept);
  const opening = late.open(toAnna());
  expect(late.shown()).toEqual(['one', 'regretted', 'three']);
  late.goOnline();
  await opening;
  await expect.poll(() => late.messages().length).toBe(63);
  expect(late.messages().map(({ sequence }) => sequence)).toEqual(
    Array.from({ length: 63 }, (_, at) => at + 1),
  );
  expect(late.messages().findIndex(({ isRevoked }) => isRevoked)).toBe(1);
});

it('what is read without a line is read once it is back, and what came meanwhile is not', async () => {
  const cleo = await world.phone('Cleo');
  for (const one of [anna, cleo]) await world.ask('flood', one.id, bo.id, 2);
  const toCleo = `C2C${cleo.id}`;
  for (const chat of [toAnna(), toCleo]) {
    await bo.chatService.align(chat);
    await expect.poll(() => bo.conversation(chat)?.unreadCount).toBe(2);
  }
  bo.goOffline();
  await expect.poll(() => bo.chat.isReady()).toBe(false);
  await world.ask('flood', cleo.id, bo.id, 1);
  for (const chat of [toAnna(), toCleo]) void bo.open(chat);
  await delay(400);
  void bo.open('');
  const unread = async (chat: string) =>
    (await bo.chat.getConversationProfile(chat)).data.conversation.unreadCount;
  bo.goOnline();
  await expect.poll(() => bo.chat.isReady()).toBe(true);
  await expect.poll(async () => [await unread(toAnna()), await unread(toCleo)]).toEqual([0, 1]);
});

it('a chat whose messages are not there stays unread without a line, until they are', async () => {
  await world.ask('flood', anna.id, bo.id, 3);
  const listed = () => bo.conversation(toAnna())?.unreadCount;
  await expect.poll(listed).toBe(3);
  bo.goOffline();
  await expect.poll(() => bo.chat.isReady()).toBe(false);
  void bo.open(toAnna());
  expect(listed()).toBe(3);
  bo.goOnline();
  await expect.poll(bo.shown).toEqual(['1', '2', '3']);
  const known = async () =>
    (await bo.chat.getConversationProfile(toAnna())).data.conversation.unreadCount;
  await expect.poll(known).toBe(0);
  expect(listed()).toBe(0);
});

it('what was read without a line is marked so in all the chat, whatever page comes first', async () => {
  await anna.open(toBo());
  await world.ask('flood', anna.id, bo.id, 30);
  await expect.poll(() => anna.messages().length).toBe(30);
  anna.goOffline();
  await expect.poll(() => anna.chat.isReady()).toBe(false);
  await anna.open('');
  await bo.open(toAnna());
  await bo.say('all read');
  void anna.open(toBo());
  anna.goOnline();
  await expect.poll(() => anna.shown().at(-1)).toBe('all read');
  const unread = () => anna.messages().filter((one) => one.flow === 'out' && !one.isPeerRead);
  await expect.poll(unread).toEqual([]);
});

it('who leaves a chat while messages come in has not read the next one', async () => {
  await Promise.all([bo.open(toAnna()), anna.open(toBo())]);
  for (const text of ['one', 'two']) {
    await anna.say(text);
    await expect.poll(() => bo.shown().at(-1)).toBe(text);
    // The list hears of it a little later.
    await expect.poll(() => bo.conversation(toAnna())?.getLastMessage('text')).toBe(text);
  }
  await bo.open('');
  await anna.say('three');
  const unread = async () =>
    (await bo.chat.getConversationProfile(toAnna())).data.conversation.unreadCount;
  await expect.poll(unread).toBe(1);
});

it('what comes in while missed pages are read stays in the open chat', async () => {
  await world.ask('flood', anna.id, bo.id, 3);
  const { data } = await bo.chat.getMessageList({ conversationID: toAnna() });
  await world.ask('flood', anna.id, bo.id, 60);
  const heard = bo.hear(EVENT.MESSAGE_RECEIVED);
  const read = bo.chat.getMessageList;
  vi.spyOn(bo.chat, 'getMessageList').mockImplementationOnce(async (request) => {
    const newest = await read(request);
    const before = heard.length;
    await world.ask('flood', anna.id, bo.id, 1);
    await expect.poll(() => heard.length).toBeGreaterThan(before);
    return newest;
  });
  bo.chatService.restore(toAnna(), data.messageList);
  await bo.open(toAnna());
  const shown = () => bo.messages().map(({ sequence }) => sequence);
  await expect.poll(shown).toEqual(Array.from({ length: 64 }, (_, at) => at + 1));
});

it('the open chat looks at each return and on each new line for messages that nobody has told of', async () => {
  await world.ask('flood', anna.id, bo.id, 3);
  await bo.open(toAnna());
  await bo.chat.setAllReceiveMessageOpt(TYPES.V2TIM_NOT_RECEIVE_MESSAGE);
  await world.ask('flood', anna.id, bo.id, 1);
  expect(bo.shown()).toEqual(['1', '2', '3']);
  bo.comeBack();
  await expect.poll(bo.shown).toEqual(['1', '2', '3', '1']);
  await bo.chat.setAllReceiveMessageOpt(TYPES.V2TIM_RECEIVE_MESSAGE);
  const read = vi.spyOn(bo.chat, 'getMessageList');
  bo.goOffline();
  await expect.poll(() => bo.chat.isReady()).toBe(false);
  bo.goOnline();
  await expect
    .poll(() => read.mock.calls, { timeout: 3000 })
    .toEqual([[{ conversationID: toAnna() }]]);
});

it('two hundred missed messages arrive once and in order', async () => {
  await world.ask('flood', anna.id, bo.id, 5);
  await bo.open(toAnna());
  const heard = bo.hear(EVENT.MESSAGE_RECEIVED);
  bo.goOffline();
  await world.ask('flood', anna.id, bo.id, 200);
  bo.goOnline();
  await expect.poll(() => bo.shown().length).toBe(205);
  const numbers = Array.from({ length: 200 }, (_, at) => String(at + 1));
  expect(bo.shown().slice(5)).toEqual(numbers);
  const told = heard.flatMap(({ data }) => data.map(({ sequence }) => sequence));
  expect(told.slice(-200)).toEqual(numbers.map((_, at) => at + 6));
  expect(new Set(told).size).toBe(told.length);
  await expect.poll(() => bo.conversation(toAnna())?.unreadCount).toBe(0);
});

it.each([
  { refused: 'nothing', call: 'getMessageList', refusals: 0 },
  { refused: 'its newest page twice', call: 'getMessageList', refusals: 2 },
  { refused: 'another list for good', call: 'getBlacklist', refusals: 99 },
] as const)(
  'after too long an absence the open conversation has no hole, with $refused refused',
  async ({ call, refusals }) => {
    await world.ask('flood', anna.id, bo.id, 5);
    await bo.open(toAnna());
    const read = vi.spyOn(bo.chat, call);
    for (let at = 0; at < refusals; at += 1) read.mockRejectedValueOnce(new ChatError(500, 'Busy'));
    bo.goOffline();
    await world.ask('flood', anna.id, bo.id, 2500);
    // Another message arrives right after the reconnection.
    const ready = bo.hear(EVENT.SDK_READY);
    bo.goOnline();
    await expect.poll(() => ready.length).toBeGreaterThan(0);
    await world.ask('flood', anna.id, bo.id, 1);
    await expect.poll(() => bo.messages().length).toBe(2506);
    const sequences = bo.messages().map(({ sequence }) => sequence);
    expect(sequences).toEqual(sequences.map((_, at) => at + 1));
    await expect.poll(() => bo.conversation(toAnna())?.getLastMessage('text')).toBe('1');
  },
);

it('after too long an absence all chats are read, also when the line proves dead at the return', async () => {
  const cleo = await world.phone('Cleo');
  await bo.open(toAnna());
  bo.comeBack();
  bo.goOffline();
  await world.ask('flood', cleo.id, bo.id, 2500);
  bo.goOnline();
  await expect.poll(() => bo.conversation(`C2C${cleo.id}`)?.unreadCount).toBe(2500);
});

it('a service that dies in the middle of sending loses and doubles nothing', async () => {
  await anna.open(toBo());
  const texts = Array.from({ length: 60 }, (_, at) => String(at));
  const sends = texts.map(async (text, at) => {
    await delay(at * 4);
    return anna.say(text);
  });
  await delay(90);
  await world.kill();
  await world.start();
  await Promise.all(sends);
  expect(anna.shown()).toEqual(texts);
  const page = await anna.chat.getMessageList({ conversationID: toBo(), count: 200 });
  const kept = page.data.messageList.map(({ payload }) => 'text' in payload && payload.text);
  expect(kept).toEqual(texts);
  // The other phone has come back by itself as well.
  await bo.open(toAnna());
  await expect.poll(() => bo.shown().length).toBeGreaterThanOrEqual(20);
});

it('a second device signs the first one out, which stays out', async () => {
  const kicks = anna.hear(EVENT.KICKED_OUT);
  const tablet = await world.phone(anna.credentials);
  await expect.poll(() => kicks).toEqual([{ data: { type: TYPES.KICKED_OUT_MULT_DEVICE } }]);
  await delay(600);
  expect([anna.chat.isReady(), tablet.chat.isReady()]).toEqual([false, true]);
  await expect(anna.open(toBo())).rejects.toThrow();
});

it('a phone out of reach while a tablet signed in does not take the account back', async () => {
  const kicks = anna.hear(EVENT.KICKED_OUT);
  anna.goOffline();
  const tablet = await world.phone(anna.credentials);
  const disturbed = tablet.hear(EVENT.KICKED_OUT);
  anna.goOnline();
  await expect.poll(() => kicks).toEqual([{ data: { type: TYPES.KICKED_OUT_MULT_DEVICE } }]);
  expect([tablet.chat.isReady(), disturbed]).toEqual([true, []]);
});

it.each([TYPES.KICKED_OUT_REST_API, TYPES.KICKED_OUT_MULT_ACCOUNT])(
  'the service can sign somebody out: %s',
  async (type) => {
    const kicks = anna.hear(EVENT.KICKED_OUT);
    await world.ask('kick', anna.id, type);
    await expect.poll(() => kicks).toEqual([{ data: { type } }]);
  },
);

it('credentials end, and foreign ones never begin', async () => {
  // Long enough for a busy machine to sign in with them.
  const short = await world.ask('credentials', anna.id, 3);
  const kicks = (await world.phone(short)).hear(EVENT.KICKED_OUT);
  await expect.poll(() => kicks).toEqual([{ data: { type: TYPES.KICKED_OUT_USERSIG_EXPIRED } }]);
  await expect(world.phone(short)).rejects.toMatchObject({ code: 70013 });
  const forged = { ...anna.credentials, userId: bo.id };
  await expect(world.phone(forged)).rejects.toMatchObject({ code: 70009 });
});

it('a guard is asked about every send, and what it refuses stays as failed', async () => {
  let isStrict = true;
  const refusal = Object.assign(new Error('VORNA_NOT_FRIEND'), { code: 7 });
  const guarded = await world.phone(anna.credentials, undefined, {
    check: async () => {
      if (isStrict) throw refusal;
    },
    onFailed: () => undefined,
    around: (sending) => sending(),
  });
  await guarded.open(toBo());
  await expect(guarded.say('hi')).rejects.toThrow('VORNA_NOT_FRIEND');
  expect(guarded.shown()).toEqual(['hi (fail)']);
  expect(guarded.messages()[0]).toMatchObject({ _error: refusal, _errorCode: 7 });

  // As it comes back from a stored record after a restart.
  isStrict = false;
  const stored = JSON.parse(JSON.stringify(guarded.messages())) as ReturnType<Phone['messages']>;
  guarded.store.update(StoreName.CHAT, 'messageList', stored);
  await guarded.messages()[0]?.resendMessage();
  expect(guarded.shown()).toEqual(['hi']);
});

it('nothing of an account is left when its session ends, and late answers are ignored', async () => {
  await world.ask('flood', bo.id, anna.id, 40);
  await anna.open(toBo());
  const late = anna.chatService.getMessageList();
  await anna.destroy();
  await late.catch(() => undefined);
  expect([anna.shown(), anna.store.getData(StoreName.CONV, 'conversationList')]).toEqual([[], []]);
  expect(anna.store.getData(StoreName.USER, 'userProfile')).toBeUndefined();
  expect(anna.getMyUserID()).toBe('');

  // Logins that overlap are one login.
  const { sdkAppId: SDKAppID, userId: userID, userSig } = anna.credentials;
  const login = { SDKAppID, userID, userSig };
  await Promise.all([anna.login(login), anna.login(login)]);
  expect(anna.getMyUserID()).toBe(userID);
  expect(anna.store.getData(StoreName.CONV, 'conversationList')).toHaveLength(1);
});

it('a thousand conversations come over a line with one bar, and messages with them', async () => {
  await world.ask('fill', anna.id, 1000, 10);
  await anna.destroy();
  const line = await createSlowLine(world.port, 62_500);
  const slow = await world.phone(anna.credentials, line.address);
  const listed = () => slow.store.getData(StoreName.CONV, 'conversationList').length;
  await expect.poll(listed).toBe(1000);
  await slow.open(toBo());
  await slow.say('I am here');
  await bo.open(toAnna());
  expect(bo.shown()).toEqual(['I am here']);
  line.close();
});
