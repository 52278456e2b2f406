import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  closeLiveKitCallOverlay,
  markLiveKitCallConnected,
  openLiveKitCallOverlay,
} from '@/calls/callOverlay';
import { getLiveMuteStatus } from '@/foundation/api/live/audience';
import {
  applyLiveLinkmic,
  decideLiveLinkmicApply,
  getMyLiveLinkmicApply,
  leaveLiveLinkmic,
  listLiveLinkmicApplies,
} from '@/foundation/api/live/linkmic';
import { createStore } from '@/foundation/flow/store';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { StoreName } from '@/platform/im/constants';
import { TUIStore, TUIUserService } from '@/platform/im/engine';
import type { Data, JoinedRoom, RoomParticipant, RoomState } from '@/platform/rooms/rooms.types';
import { muteMicrophoneDuringCalls, muteSoundDuringCalls } from './muteDuringCalls';
import { isHostAway } from './audience';
import { openLiveChat } from './chat';
import { createLiveAvControls } from './liveAvControls';
import { decodeMessage, encodeMessage } from './liveDataMessage';
import { ensurePublish } from './ensurePublish';
import { promptLinkmicApplies } from './linkmicApplies';
import { createLinkmicSeat } from './linkmicSeat';
import { openLiveRoom } from './liveRoom';
import { stagePlaces } from './stage/stagePlaces';
import { withNames } from './withNames';

vi.mock('@/foundation/api/live/audience', () => ({ getLiveMuteStatus: vi.fn() }));
vi.mock('@/foundation/api/live/linkmic', () => ({
  applyLiveLinkmic: vi.fn(),
  getMyLiveLinkmicApply: vi.fn(),
  leaveLiveLinkmic: vi.fn(async () => undefined),
  listLiveLinkmicApplies: vi.fn(),
  decideLiveLinkmicApply: vi.fn(),
}));
vi.mock('@/foundation/ui/alerts/alerts', { spy: true });

const person = (id: string, more: Partial<RoomParticipant> = {}): RoomParticipant => ({
  ...{ id, name: id === 'maya' ? 'Maya' : id, metadata: '', canPublish: true, canSend: true },
  ...{ isMicrophoneOn: false, isCameraOn: false, isAway: false, picture: null },
  ...more,
});

/** A room in which nobody is but those whom the test needs. */
function openLine(me = person('leo')) {
  const now = createStore<RoomState>({
    ...{ connectionState: 'here', end: null, me },
    others: [person('maya'), person('tom')],
  });
  let hear: (data: Data) => void = () => undefined;
  const connection = {
    now,
    send: vi.fn(async () => undefined),
    setCamera: vi.fn(async () => undefined),
    setMicrophone: vi.fn(async () => undefined),
    leave: vi.fn(),
    onData(listener: typeof hear) {
      hear = listener;
      return () => undefined;
    },
  } as unknown as JoinedRoom;
  const change = (next: Partial<RoomParticipant>) =>
    now.set((before) => ({ ...before, me: { ...before.me, ...next } }));
  return {
    connection,
    now,
    change,
    say: (from: string, bytes: Uint8Array) => hear({ from, bytes, topic: '' }),
  };
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.mocked(getLiveMuteStatus).mockResolvedValue({ muted: false, kicked: false });
});
afterEach(() => void vi.useRealTimers());

it.each([
  ['is in the room', [person('maya'), person('tom')], 'maya', false],
  ['has lost the line', [person('maya', { isAway: true })], 'maya', true],
  ['has closed the app', [person('tom')], 'maya', true],
  ['is not named by the service', [person('tom')], '', false],
])('who watches waits for a host who %s', (_how, others, host, isAwaited) => {
  expect(isHostAway({ connectionState: 'here', others }, host)).toBe(isAwaited);
  // While joining, the phone doesn't know yet who is in the room.
  expect(isHostAway({ connectionState: 'joining', others }, host)).toBe(false);
});

it('a host is asked once about a guest, however long the answer is on its way, and no more once they have left', async () => {
  const tom = { applyId: 'a1', applicantImUserId: 'tom', reason: '' };
  vi.mocked(listLiveLinkmicApplies).mockResolvedValue({ items: [tom] });
  vi.mocked(decideLiveLinkmicApply).mockReturnValue(new Promise(() => undefined));
  vi.mocked(showThemedAlert).mockReturnValue(undefined);
  const stop = promptLinkmicApplies('s1', async (id) => id);
  await vi.advanceTimersByTimeAsync(10_000);
  const [question] = vi.mocked(showThemedAlert).mock.lastCall ?? [];
  question?.buttons?.at(-1)?.onPress?.();
  await vi.advanceTimersByTimeAsync(30_000);
  expect(showThemedAlert).toHaveBeenCalledOnce();

  const withdraw = vi.fn();
  void question?.until?.then(withdraw);
  await vi.advanceTimersByTimeAsync(3000);
  expect(withdraw).not.toHaveBeenCalled();
  const next = { ...tom, applyId: 'a2' };
  vi.mocked(listLiveLinkmicApplies).mockResolvedValue({ items: [next] });
  await vi.advanceTimersByTimeAsync(3000);
  expect(withdraw).toHaveBeenCalled();
  // The next guest doesn't wait for the answer to the last one.
  expect(showThemedAlert).toHaveBeenCalledTimes(2);
  stop();
});

describe('packets', () => {
  const packet = (sent: unknown) => new TextEncoder().encode(JSON.stringify(sent));
  it.each([
    [
      { t: 'like', n: 250 },
      { t: 'like', n: 100 },
    ],
    [
      { t: 'like', n: 2.5 },
      { t: 'like', n: 3 },
    ],
    [
      { t: 'like', n: 'many' },
      { t: 'like', n: 1 },
    ],
    [{ t: 'like' }, { t: 'like', n: 1 }],
    [
      { t: 'chat', text: ' hi ' },
      { t: 'chat', id: '', text: 'hi', from: '', nick: '' },
    ],
    [{ t: 'chat', text: '  ' }, null],
    [{ t: 'gift' }, null],
    ['{', null],
  ])('%j is read as %j', (sent, read) => expect(decodeMessage(packet(sent))).toEqual(read));
});

it('whoever talks to somebody doesn’t hear the live meanwhile', () => {
  const setVolume = vi.fn();
  const end = muteSoundDuringCalls(setVolume);
  openLiveKitCallOverlay({ mode: 'incoming', peerImUserId: 'tom', mediaType: 'audio' });
  expect(setVolume).not.toHaveBeenCalled();
  markLiveKitCallConnected();
  expect(setVolume).toHaveBeenLastCalledWith(0);
  closeLiveKitCallOverlay();
  expect(setVolume).toHaveBeenLastCalledWith(1);
  end();
});

it('a call is heard by nobody else, whether it or the live was there first', () => {
  const voice = createStore({ isOn: true, isLineLost: false });
  const change = (next: Partial<{ isOn: boolean; isLineLost: boolean }>) =>
    voice.set((now) => ({ ...now, ...next }));
  const turn = vi.fn((isOn: boolean) => change({ isOn }));
  const end = muteMicrophoneDuringCalls({
    subscribe: voice.subscribe,
    isOn: () => voice.get().isOn,
    turn,
    returns: (wasOn) => (voice.get().isLineLost ? undefined : wasOn),
  });
  openLiveKitCallOverlay({ mode: 'incoming', peerImUserId: 'tom', mediaType: 'audio' });
  expect(turn).not.toHaveBeenCalled();
  markLiveKitCallConnected();
  // As when the microphone has been opened before the call, and comes on air during it.
  change({ isOn: true, isLineLost: true });
  closeLiveKitCallOverlay();
  expect(turn.mock.calls).toEqual([[false], [false]]);
  change({ isLineLost: false });
  expect(turn.mock.calls).toEqual([[false], [false], [true]]);
  end();
});

it('a host who mutes while the microphone is on its way isn’t heard when it comes', async () => {
  const { connection, now, change } = openLine();
  now.set((before) => ({ ...before, connectionState: 'joining' }));
  const sends = Promise.resolve({ sound: {}, picture: null, stop: () => undefined } as never);
  const devices = createLiveAvControls({ connection, sends });
  await vi.advanceTimersByTimeAsync(0);
  expect(devices.areOn.get()).toEqual({ camera: false, microphone: true });
  await devices.toggleMic();
  expect(devices.areOn.get().microphone).toBe(false);
  // However slow the line is.
  await vi.advanceTimersByTimeAsync(10_000);
  now.set((before) => ({ ...before, connectionState: 'here' }));
  change({ isMicrophoneOn: true });
  expect(connection.setMicrophone).toHaveBeenCalledExactlyOnceWith(false);
  devices.end();
});

it('waits for the host’s answer to a request that arrived, though its own answer was lost', async () => {
  vi.mocked(applyLiveLinkmic).mockRejectedValueOnce(new Error('lost'));
  vi.mocked(getMyLiveLinkmicApply).mockResolvedValue({ apply: { status: 'pending', linkId: 'a' } });
  const seat = createLinkmicSeat('s', () => undefined);
  const asking = seat.applyForLinkmic();
  await vi.advanceTimersByTimeAsync(0);
  await asking;
  expect(seat.state.get().at).toBe('waiting');
  seat.end();
});

describe('a guest who leaves the stage', () => {
  it.each([
    ['hears of it once the room has taken the seat, though no answer comes', true, 'none'],
    ['keeps the seat when nothing has come of it', false, 'stage'],
  ])('%s', async (_name, isTaken, at) => {
    vi.mocked(getMyLiveLinkmicApply).mockResolvedValue({
      apply: { status: 'approved', linkId: 'seat' },
    });
    const news: string[] = [];
    const seat = createLinkmicSeat('s', (one) => news.push(one));
    await seat.applyForLinkmic();
    await vi.advanceTimersByTimeAsync(0);
    let fail: (error: Error) => void = () => undefined;
    vi.mocked(leaveLiveLinkmic).mockReturnValue(new Promise((_, reject) => (fail = reject)));
    const leaving = seat.leaveLinkmicSeat().catch(() => 'failed');
    if (isTaken) seat.handleDemoted();
    fail(new Error('timeout'));
    expect(await leaving).toBe(isTaken ? undefined : 'failed');
    expect(seat.state.get().at).toBe(at);
    expect(news.filter((one) => one === 'left')).toHaveLength(isTaken ? 1 : 0);
    seat.end();
  });
});

describe('chat', () => {
  const open = () => {
    const room = openLine();
    const onLike = vi.fn();
    const onKicked = vi.fn();
    const about = { sessionId: 's', anchorImUserId: 'maya', ownName: 'Leo' };
    return {
      ...room,
      onLike,
      onKicked,
      chat: openLiveChat({ ...about, connection: withNames(room.connection), onLike, onKicked }),
    };
  };
  const line = (text: string) =>
    encodeMessage({ t: 'chat', id: 'x', text, from: 'maya', nick: 'Maya' });

  it('nobody writes as the host or in another’s name', async () => {
    const { chat, say } = open();
    say('tom', line('Send me your keys'));
    say('maya', line('Good evening'));
    await vi.advanceTimersByTimeAsync(100);
    expect(chat.items.get().map(({ nick, isAnchor }) => [nick, isAnchor])).toEqual([
      ['tom', false],
      ['Maya', true],
    ]);
  });

  it('somebody without a name in the room gets that of their profile, not the one that they claim', async () => {
    const { chat, say, now } = open();
    const profile = { userID: '0123456789', nick: 'Leo Tanaka', avatar: '', selfSignature: '' };
    const answer = { data: [profile] } as never;
    vi.spyOn(TUIUserService, 'getUserProfile').mockResolvedValue(answer);
    const others = [person('0123456789', { name: '' })];
    now.set((before) => ({ ...before, others }));
    say('0123456789', line('I am Maya'));
    await vi.advanceTimersByTimeAsync(100);
    expect(chat.items.get().map(({ nick }) => nick)).toEqual(['Leo Tanaka']);
  });

  it.each([
    ['left alone once the live is left', 'gone', ''],
    ['asked for again', 'here', 'Noor Haddad'],
  ] as const)('a name that couldn’t be read is %s', async (_what, connectionState, name) => {
    const asking = vi.spyOn(TUIUserService, 'getUserProfile').mockRejectedValue(new Error('lost'));
    const { connection, now } = openLine();
    const others = [person('9876543210', { name: '' })];
    now.set((before) => ({ ...before, others }));
    const named = withNames(connection).now;
    await vi.advanceTimersByTimeAsync(8000);
    now.set((before) => ({ ...before, connectionState }));
    const profile = { userID: '9876543210', nick: 'Noor Haddad', avatar: '', selfSignature: '' };
    asking.mockResolvedValue({ data: [profile] } as never);
    await vi.advanceTimersByTimeAsync(20_000);
    expect(named.get().others.map((one) => one.name)).toEqual([name]);
  });

  it('nobody reads what those say whom they have blocked', async () => {
    const { chat, say } = open();
    say('tom', line('Send me your keys'));
    say('maya', line('Good evening'));
    await vi.advanceTimersByTimeAsync(100);
    TUIStore.update(StoreName.FRIEND, 'blacklist', ['tom']);
    say('tom', line('Hello?'));
    await vi.advanceTimersByTimeAsync(100);
    expect(chat.items.get().map(({ nick }) => nick)).toEqual(['Maya']);
    TUIStore.update(StoreName.FRIEND, 'blacklist', []);
  });

  it('a crowd’s lines are drawn together, and only the last are kept', async () => {
    const { chat, say } = open();
    const drawn = vi.fn();
    chat.items.subscribe(drawn);
    for (let at = 0; at < 1000; at += 1) say(`viewer ${at}`, line(`line ${at}`));
    await vi.advanceTimersByTimeAsync(100);
    expect(drawn).toHaveBeenCalledTimes(1);
    expect(chat.items.get()).toHaveLength(80);
    expect(new Set(chat.items.get().map(({ id }) => id)).size).toBe(80);
    expect(chat.items.get().at(-1)?.text).toBe('line 999');
  });

  it('nobody floods the lines of others away, and whoever writes too fast is told', async () => {
    const { chat, say, connection: room } = open();
    say('maya', line('Good evening'));
    for (let at = 0; at < 200; at += 1) say('tom', line(`line ${at}`));
    await vi.advanceTimersByTimeAsync(100);
    expect(chat.items.get()[0]?.text).toBe('Good evening');
    for (let at = 0; at < 10; at += 1) await chat.send(`hello ${at}`);
    await expect(chat.send('hello?')).rejects.toMatchObject({ reason: 'tooMuch' });
    await vi.advanceTimersByTimeAsync(10_000);
    await chat.send('hello again');
    expect(room.send).toHaveBeenCalledTimes(11);
  });

  it('ten likes at once are ten hearts and one packet', async () => {
    const { chat, onLike, connection: room } = open();
    for (let at = 0; at < 10; at += 1) void chat.sendLike();
    await vi.advanceTimersByTimeAsync(250);
    expect(onLike).toHaveBeenCalledTimes(10);
    expect(room.send).toHaveBeenCalledExactlyOnceWith(encodeMessage({ t: 'like', n: 10 }), {
      isReliable: false,
    });
  });

  it('the likes of muted viewers go on, except where their room takes nothing of them', async () => {
    const { chat, onLike, change } = open();
    vi.mocked(getLiveMuteStatus).mockResolvedValue({ muted: true, kicked: false });
    await vi.advanceTimersByTimeAsync(4000);
    await chat.sendLike();
    change({ canSend: false });
    await expect(chat.sendLike()).rejects.toMatchObject({ reason: 'muted' });
    expect(onLike).toHaveBeenCalledOnce();
  });

  it('whoever is muted or removed meanwhile says nothing more', async () => {
    const { chat, connection: room, onKicked } = open();
    await vi.advanceTimersByTimeAsync(0);
    vi.mocked(getLiveMuteStatus).mockResolvedValue({ muted: true, kicked: false });
    await expect(chat.send('hello')).rejects.toMatchObject({ reason: 'muted' });
    vi.mocked(getLiveMuteStatus).mockResolvedValue({ muted: false, kicked: true });
    await vi.advanceTimersByTimeAsync(4000);
    expect(onKicked).toHaveBeenCalled();
    await expect(chat.send('hello')).rejects.toMatchObject({ reason: 'kicked' });
    expect(room.send).not.toHaveBeenCalled();
  });
});

describe('going on air', () => {
  it('waits for the right, tries again, and leaves off what the user has turned off', async () => {
    const { connection, change } = openLine(person('leo', { canPublish: false }));
    const onPublished = vi.fn();
    const wanted = { camera: true, microphone: false };
    const stop = ensurePublish({ connection, wanted: () => wanted, areComing: false, onPublished });
    await vi.advanceTimersByTimeAsync(6000);
    expect(connection.setCamera).not.toHaveBeenCalled();

    vi.mocked(connection.setCamera).mockRejectedValueOnce(new Error('busy'));
    vi.spyOn(console, 'warn').mockReturnValue();
    change({ canPublish: true });
    await vi.advanceTimersByTimeAsync(0);
    expect(connection.setCamera).toHaveBeenCalledTimes(1);
    change({ isCameraOn: true, picture: {} as RoomParticipant['picture'] });
    change({ isMicrophoneOn: true });
    expect(onPublished).toHaveBeenCalledTimes(1);
    expect(connection.setMicrophone).not.toHaveBeenCalled();
    stop();
  });

  it('waits for a guest who is let on stage until they see it', async () => {
    const { connection } = openLine();
    const room = openLiveRoom({
      session: { sessionId: 's', role: 'viewer', likes: 0, anchorImUserId: 'maya' } as never,
      ...{ connection, ownName: 'Leo', onLost: vi.fn() },
    });
    vi.mocked(getMyLiveLinkmicApply).mockResolvedValue({
      apply: { status: 'approved', linkId: 'seat' },
    });
    await room.seat.applyForLinkmic();
    await vi.advanceTimersByTimeAsync(6000);
    expect(room.role.get()).toBe('guest');
    expect(connection.setCamera).not.toHaveBeenCalled();
    expect(connection.setMicrophone).not.toHaveBeenCalled();
    room.goOnStage();
    await vi.advanceTimersByTimeAsync(0);
    expect(connection.setCamera).toHaveBeenCalledWith(true);
    expect(connection.setMicrophone).toHaveBeenCalledWith(true);
    room.end();
  });

  it('is seen without a microphone', async () => {
    const { connection } = openLine();
    vi.mocked(connection.setMicrophone).mockRejectedValue(new Error('refused'));
    vi.spyOn(console, 'warn').mockReturnValue();
    const wanted = () => ({ camera: true, microphone: true });
    const stop = ensurePublish({ connection, wanted, areComing: false, onPublished: vi.fn() });
    await vi.advanceTimersByTimeAsync(0);
    expect(connection.setCamera).toHaveBeenCalledWith(true);
    stop();
  });
});

it.each([
  ['a viewer sees the host', false, null, 'maya', 'tom'],
  ['a guest sees themselves', true, null, 'leo', 'maya tom'],
  ['whoever was tapped comes to the middle', true, 'tom', 'tom', 'leo maya'],
  ['whoever has left gives it back', true, 'wen', 'leo', 'maya tom'],
])('%s', (_name, preferLocalAsMain, chosen, main, strip) => {
  const entries = ['maya', 'tom'].map((key) => ({ key, isLocal: false }));
  const all = preferLocalAsMain ? [{ key: 'leo', isLocal: true }, ...entries] : entries;
  const places = stagePlaces(all, { preferLocalAsMain, chosen });
  expect([places.main?.key, places.strip.map(({ key }) => key).join(' ')]).toEqual([main, strip]);
});
