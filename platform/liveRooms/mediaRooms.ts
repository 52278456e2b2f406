import { createStore } from '@/foundation/flow/store';
import { LIVE_CAMERA } from '@/platform/rooms/liveCamera';
import { joinRoom } from '@/platform/rooms/rooms';
import type { JoinedRoom, VideoTrack } from '@/platform/rooms/rooms.types';
import { createPacketLossMeter } from './packetLoss';
import type { createLocalDevices } from './localDevices';

export interface Admission {
  room: string;
  wsUrl: string;
  token: string;
}

const isSame = (one: ReadonlyMap<string, VideoTrack>, other: ReadonlyMap<string, VideoTrack>) =>
  one.size === other.size && [...one].every(([user, picture]) => other.get(user) === picture);

const PAUSE_MS = 1000;

/**
 * The rooms with pictures and sound: the user's own, and those that are linked with it. `askAgain` has the service send
 * the list of rooms again.
 */
export function createMediaRooms(
  devices: ReturnType<typeof createLocalDevices>,
  askAgain: () => void,
) {
  const joined = new Map<string, { room: JoinedRoom; stop(): void }>();
  /** The pictures of everybody on camera, by user id. */
  const pictures = createStore<ReadonlyMap<string, VideoTrack>>(new Map());
  /** True while a room reconnects: its pictures stand still meanwhile. */
  const isReturning = createStore(false);
  const losses = createPacketLossMeter();
  let volume = 1;

  const updatePictures = () => {
    const lines = [...joined.values()].map(({ room }) => room.now.get().connectionState);
    isReturning.set(lines.some((line) => line === 'returning' || line === 'gone'));
    const shown = [...joined.values()].flatMap(({ room }) =>
      room.now
        .get()
        .others.flatMap(({ id, isCameraOn, picture }): [string, VideoTrack][] =>
          isCameraOn && picture ? [[id, picture]] : [],
        ),
    );
    const next = new Map(shown);
    pictures.set((before) => (isSame(before, next) ? before : next));
  };
  const leave = (name: string) => {
    const one = joined.get(name);
    joined.delete(name);
    one?.stop();
    one?.room.leave();
  };
  const join = ({ room: name, wsUrl, token }: Admission, isOwn: boolean) => {
    const room = joinRoom({
      wsUrl,
      token,
      camera: LIVE_CAMERA,
      sends: isOwn ? devices.opened() : undefined,
      onError: (error) => console.warn('[LiveRooms] pictures and sound', error),
    });
    const follow = () => {
      updatePictures();
      const { connectionState, end } = room.now.get();
      // The room has given up reconnecting by itself.
      if (connectionState === 'gone' && end === 'lost') setTimeout(askAgain, PAUSE_MS);
    };
    room.setVolume(volume);
    joined.set(name, { room, stop: room.now.subscribe(follow) });
    if (isOwn) devices.use(room);
  };

  return {
    pictures,
    isReturning,
    /** The volume of all others, from 0 to 1. */
    setVolume(next: number) {
      volume = next;
      for (const { room } of joined.values()) room.setVolume(next);
    },
    /** How loud everybody is, from 0 to 1. */
    async levels(): Promise<ReadonlyMap<string, number>> {
      const all = await Promise.all([...joined.values()].map(({ room }) => room.audioLevels()));
      const highest = new Map<string, number>();
      // Linked hosts are silent in each other's room, so the highest level counts.
      for (const [person, level] of all.flatMap((levels) => [...levels])) {
        highest.set(person, Math.max(level, highest.get(person) ?? 0));
      }
      return highest;
    },
    losses: () => losses([...joined.values()].map(({ room }) => room)),
    /** Joins and leaves rooms to match the admissions. Present ones stay; a lost one is joined again. */
    follow(admissions: readonly Admission[]) {
      const wanted = new Set(admissions.map(({ room }) => room));
      for (const [name, { room }] of [...joined]) {
        if (!wanted.has(name) || room.now.get().connectionState === 'gone') leave(name);
      }
      if (wanted.size === 0) devices.use(undefined);
      admissions.forEach((admission, place) => {
        if (!joined.has(admission.room)) join(admission, place === 0);
      });
      updatePictures();
    },
  };
}
