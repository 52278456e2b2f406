import { EventEmitter } from 'node:events';
import { RoomEvent } from 'livekit-client';
import { expect, it, vi } from 'vitest';
import { joinRoom } from './rooms';
import type { LocalMedia } from './rooms.types';

const room = vi.hoisted(() => ({
  connect: vi.fn(),
  publishTrack: vi.fn(),
  getTrackPublication: vi.fn(),
  /** Of the client, until there is a line for pictures and sound. */
  wait: vi.fn(),
  events: undefined as EventEmitter | undefined,
}));
vi.mock('livekit-client', async (load) => ({
  ...(await load<object>()),
  Room: class extends EventEmitter {
    remoteParticipants = new Map();
    localParticipant = {
      ...{ identity: 'maya', publishTrack: room.publishTrack, createTracks: async () => [] },
      getTrackPublication: room.getTrackPublication,
    };
    connect = room.connect;
    engine = { waitForPCInitialConnection: room.wait };
    constructor() {
      super();
      room.events = this;
    }
  },
}));

it('sends a picture again when the first try has failed, and tells only of a second failure', async () => {
  vi.useFakeTimers();
  room.connect.mockResolvedValue(undefined);
  const onError = vi.fn();
  const picture = { mediaStreamTrack: { readyState: 'live' }, stop: vi.fn() };
  const media = { picture, sound: null, stop: () => undefined } as unknown as LocalMedia;
  const join = async () => {
    joinRoom({ wsUrl: '', token: '', camera: { smaller: [] } as never, sends: media, onError });
    await vi.advanceTimersByTimeAsync(1000);
    return room.publishTrack.mock.calls.length;
  };
  room.publishTrack.mockRejectedValueOnce(new Error('not yet'));
  expect(await join()).toBe(2);
  expect(onError).not.toHaveBeenCalled();
  room.publishTrack.mockRejectedValue(new Error('refused'));
  expect(await join()).toBe(4);
  expect(onError).toHaveBeenCalledOnce();
  // The live has opened the camera anew meanwhile.
  room.getTrackPublication.mockReturnValue({});
  expect(await join()).toBe(5);
  expect(picture.stop).toHaveBeenCalledOnce();
  vi.useRealTimers();
});

it('stays in a room whose line broke while it was being joined, and came back', async () => {
  room.connect.mockResolvedValue(undefined);
  room.wait.mockReturnValue(new Promise(() => undefined));
  joinRoom({ wsUrl: '', token: '', camera: { smaller: [] } as never });
  const client = room.events as EventEmitter & {
    engine: { waitForPCInitialConnection(): unknown };
  };
  client.emit(RoomEvent.SignalConnected);
  const joined = client.engine.waitForPCInitialConnection();
  client.emit(RoomEvent.Reconnected);
  await expect(joined).resolves.toBeUndefined();
});
