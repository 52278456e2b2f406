import { expect, it, vi } from 'vitest';
import type { createConnection } from './connection';
import { liveRooms } from './liveRooms';
import { barrageStore, coGuestStore, liveListStore } from './liveStates';

type Line = ReturnType<typeof createConnection>;
const service = vi.hoisted(() => ({
  hear: (_news: unknown) => {},
  call: vi.fn<Line['call']>(async () => ({ code: 0, message: '' })),
}));
vi.mock('./connection', () => ({
  createConnection(options: Parameters<typeof createConnection>[0]) {
    service.hear = options.onPush;
    return { call: service.call, close: () => undefined, wake: () => undefined };
  },
}));

const { signal } = new AbortController();
const ask = (api: string, params = {}) => liveRooms.callAPI({ api, params }, signal);
const enter = (liveID: string, createTime = 1) =>
  service.hear({
    ...{ store: 'LiveListStore', roomID: null },
    state: { currentLive: { liveID, createTime, liveOwner: { userID: 'maya' } } },
  });
const line = (messageID: string) => ({ messageID, sender: { userID: 'leo' }, textContent: 'Hi' });
const tellChat = (roomID: string, ...ids: string[]) =>
  service.hear({ store: 'BarrageStore', roomID, state: { messageList: ids.map(line) } });
const chatOf = (roomID: string) =>
  barrageStore
    .of(roomID)
    .get()
    .messageList.map(({ messageID }) => messageID);

it('a chat grows by what is said, keeps its tips when it is told anew, and ends with its room', async () => {
  enter('tea');
  tellChat('tea', 'a');
  service.hear({ roomID: 'tea', lines: [line('a'), line('b'), 'no line'] });
  await ask('appendLocalTip', { liveID: 'tea', message: line('tip') });
  service.hear({ roomID: 'tea', lines: [line('c')] });
  expect(chatOf('tea')).toEqual(['a', 'b', 'tip', 'c']);
  tellChat('tea', 'b', 'c', 'd');
  expect(chatOf('tea')).toEqual(['b', 'tip', 'c', 'd']);
  // The host's next live has the same name.
  enter('tea', 2);
  tellChat('tea', 'e');
  expect(chatOf('tea')).toEqual(['e']);
  enter('milk');
  expect(chatOf('tea')).toEqual([]);
});

it('whoever leaves a room from a seat comes back without it', async () => {
  enter('tea');
  const state = { connected: [{ userID: 'leo', role: 1 }] };
  service.hear({ store: 'CoGuestStore', roomID: 'tea', state });
  const seated = () => coGuestStore.of('tea').get().connected;
  expect(seated()).toHaveLength(1);
  await ask('leaveLive');
  enter('tea');
  expect(seated()).toEqual([]);
});

it('pages of lives add up, begin again at the first, and are not told to the next account', async () => {
  const list = liveListStore.of(null);
  const read = async (cursor: string, liveID: string) => {
    const live = { liveID, liveOwner: { userID: liveID } };
    const data = { liveList: [live], liveListCursor: `after ${liveID}` };
    service.call.mockResolvedValueOnce({ code: 0, message: '', data });
    await ask('fetchLiveList', { cursor, count: 1 });
    return list.get().liveList.map((one) => one.liveID);
  };
  expect(await read('', 'a')).toEqual(['a']);
  expect(await read('after a', 'b')).toEqual(['a', 'b']);
  expect(await read('', 'c')).toEqual(['c']);
  await ask('logout');
  expect(list.get()).toEqual({ currentLive: null, liveList: [], liveListCursor: '' });
});
