/*
 * Checks the engine's store and what login does with it, using hand-made chats instead of a
 * connection. The first tests cover watchers, message models and picture payloads. The later ones
 * log in and follow how refused or interrupted lists are read again, mostly on fake timers that
 * are moved by hand.
 */
import { expect, it, vi } from 'vitest';
import { delay } from '@/foundation/flow/withTimeout';
import type { IMChat } from '@/platform/im/client/chat.types';
import { createChatEvents } from '@/platform/im/client/chatEvents';
import { EVENT, StoreName } from '@/platform/im/constants';
import { createEngine } from './createEngine';
import type { IMMessage } from '@/platform/im/models/messages';

/**
 * The function that would supply a client rejects, so the tests that log in hand over a chat of
 * their own.
 */
const engine = () =>
  createEngine(() => Promise.reject(new Error('no line')) as never, {
    isSomebodyHere: () => true,
    onReturn: () => undefined,
    stickerUrl: (data) => data,
    isOwnFile: () => true,
  });

it('hands over the present value at once and then every change in order, to all', () => {
  const { store } = engine();
  const heard: string[] = [];
  // The first screen answers a change with a change of its own.
  const first = (id: string) => {
    heard.push(`first ${id}`);
    // Sets b while a is still being told. The second watcher must hear a before anyone hears b.
    if (id === 'a') store.update(StoreName.CONV, 'currentConversationID', 'b');
  };
  const second = (id: string) => heard.push(`second ${id}`);
  const stop = store.watch(StoreName.CONV, { currentConversationID: first });
  store.watch(StoreName.CONV, { currentConversationID: second });
  store.update(StoreName.CONV, 'currentConversationID', 'a');
  stop();
  // Watching ends in two ways, by the returned function and by handing in the same callback; after
  // both, c reaches nobody.
  store.unwatch(StoreName.CONV, { currentConversationID: second });
  store.update(StoreName.CONV, 'currentConversationID', 'c');
  // The first two entries are the empty ID that was present when each watcher was added.
  expect(heard).toEqual(['first ', 'second ', 'first a', 'second a', 'first b', 'second b']);
});

it('turns records that were written back into models again', () => {
  const { store } = engine();
  const record = { ID: '1', type: 'TIMTextElem', payload: { text: 'hi [TUIEmoji_Like]' }, time: 1 };
  store.update(StoreName.CHAT, 'messageList', [record as unknown as IMMessage]);
  const [model] = store.getData(StoreName.CHAT, 'messageList');
  expect(model?.getMessageContent()).toEqual({ text: [{ name: 'text', text: 'hi 👍' }] });
  // The model gives back the very record that was written, not an equal copy.
  expect(model?.getMessage()).toBe(record);
});

const original = { type: 1, width: 5 };
const thumbnail = { type: 3, imageUrl: 'a', width: 7, height: '9' };
// The rows vary the payload: the entry of type 3 wins over the one before it, a null entry is
// skipped, '9' is read as 9, and a missing or unreadable size becomes 0. Even a null payload gives
// content.
it.each([
  [{ imageInfoArray: [original, thumbnail] }, 'a', 7, 9],
  [{ imageInfo: [null, { url: 'a', width: 7 }] }, 'a', 7, 0],
  [{ imageInfoArray: [], url: 'a', width: 'wide', height: 9 }, 'a', 0, 9],
  [null, '', 0, 0],
])('finds the picture in %j', (payload, url, width, height) => {
  const message = { ID: '1', type: 'TIMImageElem', payload } as unknown as IMMessage;
  const content = engine().store.modelOf(message).getMessageContent();
  expect(content).toMatchObject({ url, width, height });
});

it('one broken watcher does not keep the news from the others', () => {
  // Only queueMicrotask is faked, so the watcher's error is held back until the test runs the
  // ticks itself.
  vi.useFakeTimers({ toFake: ['queueMicrotask'] });
  const { store } = engine();
  const healthy = vi.fn();
  const broken = () => {
    throw new Error('broken screen');
  };
  store.watch(StoreName.USER, { userProfile: broken });
  store.watch(StoreName.USER, { userProfile: healthy });
  store.update(StoreName.USER, 'userProfile', undefined);
  // Once on watching and once for the update, though the broken watcher stands before it both
  // times.
  expect(healthy).toHaveBeenCalledTimes(2);
  expect(() => vi.runAllTicks()).toThrow('broken screen');
  vi.useRealTimers();
});

it('asks again on a standing line for the lists that the service has refused, and for no others', async () => {
  vi.useFakeTimers();
  const { login, destroy, store } = engine();
  const answer = (data: unknown) => vi.fn(() => Promise.resolve({ data }));
  // Only the first call is refused; later ones fall back to the given data.
  const refusedOnce = (data: unknown) => answer(data).mockRejectedValueOnce(new Error('busy'));
  const chat = {
    isReady: () => true,
    getMyUserID: () => 'anna',
    ...{ on: vi.fn(), off: vi.fn() },
    getConversationList: vi.fn(async () => {
      // Slower than the pause of 3000 before the next attempt, which shows when that pause begins.
      await delay(4000);
      return { data: { conversationList: [] } };
    }),
    getMyProfile: answer({ userID: 'anna' }),
    getFriendList: refusedOnce([{ userID: 'bo' }]),
    getBlacklist: refusedOnce(['cleo']),
    getFriendApplicationList: answer({ friendApplicationList: [], unreadCount: 0 }),
  };
  // Not awaited, because the login can only go on while the test moves the clock.
  void login({ chat: chat as unknown as IMChat, SDKAppID: 1, userID: 'anna', userSig: '' });
  await vi.advanceTimersByTimeAsync(4000);
  const lists = () =>
    (['isFriendListRead', 'friendList', 'blacklist'] as const).map((key) =>
      store.getData(StoreName.FRIEND, key),
    );
  // The refusals are 4000 old by now and still nothing was asked again: the pause counts from the
  // end of the whole round, so the lists arrive at 7000.
  expect(lists()).toEqual([false, [], []]);
  await vi.advanceTimersByTimeAsync(3000);
  expect(lists()).toEqual([true, [{ userID: 'bo' }], ['cleo']]);
  // The conversation list succeeded the first time, so the second round leaves it out.
  expect(chat.getConversationList).toHaveBeenCalledTimes(1);
  await destroy();
  vi.useRealTimers();
});

it.each(['', 'C2Cbo'])(
  'asks a service that refuses ever more rarely, with "%s" open',
  async (open) => {
    vi.useFakeTimers();
    const { login, destroy, store } = engine();
    const refused = () => Promise.reject(new Error('busy'));
    const askedAt: number[] = [];
    const begun = Date.now();
    const chat = {
      isReady: () => true,
      getMyUserID: () => 'anna',
      ...{ on: vi.fn(), off: vi.fn(), getMessageList: refused, getMyProfile: refused },
      ...{ getConversationList: refused, getFriendList: refused, getBlacklist: refused },
      getFriendApplicationList() {
        // The clock is faked along with the timers, so these come out as whole seconds.
        askedAt.push((Date.now() - begun) / 1000);
        return refused();
      },
    };
    void login({ chat: chat as unknown as IMChat, SDKAppID: 1, userID: 'anna', userSig: '' });
    store.update(StoreName.CONV, 'currentConversationID', open);
    await vi.advanceTimersByTimeAsync(60_000);
    // The gaps double: 3, 6, 12 and 24 seconds. Another doubling would lead to 93, beyond the 60
    // that are played. An open conversation, whose messages are refused too, must not add
    // attempts.
    expect(askedAt).toEqual([0, 3, 9, 21, 45]);
    await destroy();
    vi.useRealTimers();
  },
);

it('reads the lists again when the line breaks while they are read', async () => {
  const { login, destroy, store } = engine();
  // The test keeps emit for itself, to send an event in the middle of the login; the chat gets the
  // rest.
  const { emit, ...events } = createChatEvents();
  const answer = (data: unknown) => () => Promise.resolve({ data });
  const withChats = (...IDs: string[]) => ({
    data: { conversationList: IDs.map((conversationID) => ({ conversationID })) },
  });
  const chat = {
    ...events,
    isReady: () => true,
    getMyUserID: () => 'anna',
    getConversationList: vi
      .fn()
      .mockResolvedValueOnce(withChats('C2Cbo'))
      .mockResolvedValue(withChats('C2Cbo', 'C2Ccleo')),
    getMyProfile: answer({ userID: 'anna' }),
    getFriendList: vi.fn(answer([])).mockImplementationOnce(async () => {
      // A short real wait, in which the first conversation list with its single chat can arrive
      // before the line reports ready again.
      await delay(10);
      emit(EVENT.SDK_READY, { name: EVENT.SDK_READY });
      return { data: [] };
    }),
    getBlacklist: answer([]),
    getFriendApplicationList: answer({ friendApplicationList: [], unreadCount: 0 }),
  };
  await login({ chat: chat as unknown as IMChat, SDKAppID: 1, userID: 'anna', userSig: '' });
  // Two chats prove that the list was read a second time, and that login had waited for it.
  expect(store.getData(StoreName.CONV, 'conversationList')).toHaveLength(2);
  await destroy();
});
