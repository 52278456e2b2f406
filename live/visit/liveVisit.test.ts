import { beforeEach, expect, it, vi } from 'vitest';
import { endLiveKitLive, startLiveKitLive } from '@/foundation/api/live/sessions';
import { createStore } from '@/foundation/flow/store';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { joinRoom } from '@/platform/rooms/rooms';
import type { JoinedRoom, JoinOptions, RoomState } from '@/platform/rooms/rooms.types';
import { createLiveVisit, type VisitOptions } from './liveVisit';

vi.mock('@/foundation/session/accessToken', () => ({ accessToken: () => 'token' }));
vi.mock('@/foundation/ui/alerts/alerts', () => ({ showThemedAlert: vi.fn() }));
vi.mock('@/foundation/api/live/sessions', () => ({
  startLiveKitLive: vi.fn(),
  heartbeatLiveKitLive: async () => undefined,
  endLiveKitLive: vi.fn(),
}));
vi.mock('@/foundation/api/live/linkmic', () => ({
  listLiveLinkmicApplies: async () => ({ items: [] }),
}));
vi.mock('@/foundation/api/live/audience', () => ({
  getLiveMuteStatus: async () => ({ muted: false, kicked: false }),
}));
vi.mock('@/platform/rooms/rooms', () => ({
  openLocalMedia: async () => ({ picture: null, sound: {}, stop: () => undefined }),
  joinRoom: vi.fn(),
}));

const me = { id: 'maya', name: 'Maya', metadata: '', canPublish: true, canSend: true };
const session = { sessionId: 's', liveId: 's', role: 'host', title: 'Tea', anchorImUserId: 'maya' };

/** A host whose room is about to open, and what they are told. */
async function goLive(screen: Partial<VisitOptions> = {}) {
  const now = createStore<RoomState>({
    ...{ connectionState: 'joining', end: null, others: [] },
    me: { ...me, isMicrophoneOn: true, isCameraOn: true, isAway: false, picture: null },
  });
  const leave = vi.fn();
  const joinError = vi.fn<JoinedRoom['joinError']>();
  let fail: JoinOptions['onError'];
  vi.mocked(joinRoom).mockImplementation(({ onError }) => {
    fail = onError;
    const nothing = async () => undefined;
    return {
      ...{ now, leave, joinError, setCamera: nothing, setMicrophone: nothing, send: nothing },
      ...{ setVolume: nothing, onData: () => () => undefined },
    } as unknown as JoinedRoom;
  });
  vi.mocked(startLiveKitLive).mockResolvedValue({ ...session, likes: 0 } as never);
  const live = createLiveVisit({
    ...{ surface: 'tab', ownName: 'Maya', isInFront: () => true, leaveScreen: () => undefined },
    ...screen,
  });
  await live.startLiveSession({ title: 'Tea', recordEnabled: false });
  vi.mocked(showThemedAlert).mockClear();
  const be = (state: Partial<RoomState>) => now.set((before) => ({ ...before, ...state }));
  const told = () => vi.mocked(showThemedAlert).mock.lastCall?.[0].message;
  return { live, be, leave, joinError, told, fail: (error: Error) => fail?.(error) };
}

beforeEach(() => void vi.spyOn(console, 'warn').mockReturnValue());

it.each([
  ['refuses', () => Promise.reject(new Error('down'))],
  ['gives no answer', () => new Promise<never>(() => undefined)],
])(
  'a host who ends their live is soon off the air, also when the service %s',
  async (_, answer) => {
    const { live, be, leave } = await goLive();
    be({ connectionState: 'here' });
    vi.useFakeTimers();
    vi.mocked(endLiveKitLive)
      .mockReset()
      .mockImplementationOnce(answer)
      .mockRejectedValueOnce(new Error('still down'))
      .mockResolvedValue({} as never);
    const ending = live.endOrLeave();
    await vi.advanceTimersByTimeAsync(5000);
    await ending;
    expect(leave).toHaveBeenCalledOnce();
    expect(live.visit.get()).toMatchObject({ phase: 'ended', live: { title: 'Tea' } });
    await vi.advanceTimersByTimeAsync(10_000);
    expect(endLiveKitLive).toHaveBeenCalledTimes(3);
    vi.useRealTimers();
  },
);

it.each([
  ['participant limit exceeded', /^The live is full/],
  ['invalid token: token is expired', /^Live access has expired/],
  ['could not establish signal connection', /^Live connection failed/],
])('whoever doesn’t get in hears why: %s', async (message, words) => {
  const { live, be, joinError, told } = await goLive();
  joinError.mockResolvedValue(new Error(message));
  be({ connectionState: 'gone', end: 'lost' });
  await vi.waitFor(() => expect(told()).toMatch(words));
  expect(live.visit.get().phase).toBe('lobby');
});

it.each([true, false])(
  'a live that is over closes its own page alone; in front: %j',
  async (isInFront) => {
    const leaveScreen = vi.fn();
    const { be, live } = await goLive({ surface: 'root', isInFront: () => isInFront, leaveScreen });
    be({ connectionState: 'here' });
    be({ connectionState: 'gone', end: 'ended' });
    expect(leaveScreen).toHaveBeenCalledTimes(isInFront ? 1 : 0);
    if (!isInFront) expect(live.visit.get().phase).toBe('lobby');
  },
);

it('a host whose picture the room refuses hears of the room, not of their camera', async () => {
  const { live, be, told, fail } = await goLive();
  be({ connectionState: 'here' });
  fail(new Error('cannot publish track when not connected'));
  expect(told()).toMatch(/^Live connection interrupted/);
  live.close();
});
