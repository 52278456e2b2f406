import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { errorText } from '@/foundation/errors/errorText';
import type { LiveStoreListenerKey } from '@/platform/liveRooms/liveRooms.types';
import {
  flagField,
  listField,
  codeField,
  numberField,
  numberMapField,
  recordField,
} from './fields';
import { createLiveStore } from './liveStore';
import { operation } from './operation';
import { liveUser } from './records';

const bridge = vi.hoisted(() => ({
  callAPI: vi.fn(),
  hearers: new Map<string, (payload: unknown) => void>(),
}));
vi.mock('@/platform/liveRooms/liveRooms', () => ({
  liveRooms: {
    callAPI: bridge.callAPI,
    addListener({ name, roomID }: LiveStoreListenerKey, hear: (payload: unknown) => void) {
      bridge.hearers.set(`${roomID} ${name}`, hear);
      return () => bridge.hearers.delete(`${roomID} ${name}`);
    },
  },
}));
beforeEach(() => void bridge.hearers.clear());
afterEach(() => void vi.useRealTimers());

const maya = { userID: 'm1', userName: 'Maya', nickname: '', avatarURL: '' };

it('follows a room while anybody reads it, whoever of them leaves first', () => {
  const store = createLiveStore('LiveAudienceStore', {
    people: listField(liveUser),
    count: numberField(),
  });
  const room = store.of('tea');
  const [leaveFirst, leaveLast] = [room.subscribe(vi.fn()), room.subscribe(vi.fn())];
  expect([...bridge.hearers.keys()]).toEqual(['tea people', 'tea count']);
  leaveFirst();
  bridge.hearers.get('tea count')?.({ count: 4, people: [maya, 'nobody'], other: 1 });
  expect(room.get()).toEqual({ count: 4, people: [maya] });
  expect(store.of('milk').get().count).toBe(0);
  leaveLast();
  expect(bridge.hearers.size).toBe(0);
  expect(room.get().count).toBe(0);
});

it('tells only of real changes, and keeps people the same who have not changed', () => {
  const store = createLiveStore('LiveAudienceStore', {
    people: listField(liveUser),
    count: numberField(),
  });
  const hear = vi.fn();
  store.of('tea').subscribe(hear);
  const tell = (payload: unknown) => bridge.hearers.get('tea count')?.(payload);
  tell({ count: 4 });
  tell({ count: 4 });
  expect(hear).toHaveBeenCalledTimes(1);
  tell({ people: [maya] });
  const [before] = store.of('tea').get().people;
  tell({ people: [maya, { ...maya, userID: 'm2' }] });
  expect(store.of('tea').get().people[0]).toBe(before);
});

it.each([
  ['a list as its text', listField(liveUser), JSON.stringify([maya]), [maya]],
  ['a list that is none', listField(liveUser), '{', []],
  ['a record that is none', recordField(liveUser), null, null],
  ['a number as text', numberField(), '37', 37],
  ['a number that is none', numberField(1), 'abc', 1],
  ['zero', numberField(1), 0, 0],
  ['numbers by name', numberMapField(), '{"m1": 120, "m2": "x"}', { m1: 120 }],
  [
    'numbers in pairs',
    numberMapField(),
    [
      ['m1', 3],
      ['m2', 'x'],
      [7, 1],
    ],
    { m1: 3 },
  ],
  ['a code', codeField(['OFF', 'ON'], undefined), '1', 'ON'],
  ['a name', codeField(['OFF', 'ON'], undefined), 'ON', 'ON'],
  ['an unknown code, which changes nothing', codeField(['OFF', 'ON'], undefined), 7, undefined],
  ['no code, which is not the first one', codeField(['OFF', 'ON'], undefined), null, undefined],
  ['a flag', flagField(false), 1, true],
] as const)('reads %s', (_case, field, value, expected) => {
  expect(field.read(value)).toEqual(expected);
});

it('operations tell how it went, and send nothing that lacks what it needs', async () => {
  const apply = operation<{ liveID: string; count: number }>('apply', {
    needs: ['liveID', 'count'],
  });
  const outcome = async (liveID: string, count = 0) => {
    const said: unknown[] = [];
    await apply({
      liveID,
      count,
      onSuccess: () => said.push('done'),
      onError: ({ message, code }) => said.push(message, code),
    });
    return said;
  };
  expect(await outcome('')).toEqual(['Missing required parameters: liveID or count', undefined]);
  expect(bridge.callAPI).not.toHaveBeenCalled();

  bridge.callAPI.mockResolvedValueOnce({ code: 0, message: '' });
  expect(await outcome('tea')).toEqual(['done']);
  const request = { api: 'apply', params: { liveID: 'tea', count: 0 } };
  expect(bridge.callAPI).toHaveBeenCalledWith(request, expect.anything());
  bridge.callAPI.mockResolvedValueOnce({ code: 3, message: '' });
  expect(await outcome('tea')).toEqual(['Unknown error', 3]);

  bridge.callAPI.mockResolvedValueOnce({ code: 100_006, message: 'NOT_SUPPORT' });
  const said = await new Promise((tell) => {
    void apply({
      liveID: 'tea',
      count: 1,
      onError: (error) => tell(errorText(error, 'loading.retry')),
    });
  });
  expect(said).toBe("This device can't do this");

  vi.useFakeTimers();
  bridge.callAPI.mockReturnValueOnce(new Promise(() => undefined));
  const late = outcome('tea');
  await vi.advanceTimersByTimeAsync(29_999);
  const { aborted } = bridge.callAPI.mock.lastCall?.[1] as AbortSignal;
  expect(aborted).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(await late).toEqual(['Request timeout after 30000ms', undefined]);
  // Nothing of it leaves after that.
  expect(bridge.callAPI.mock.lastCall?.[1]).toMatchObject({ aborted: true });
});
