import { createStore, type Store } from '@/foundation/flow/store';
import { parseIfJson, type Field } from './fields';
import { shielded } from './shielded';

export type Fields<State> = { readonly [Name in keyof State]: Field<State[Name]> };
type Readable<State> = Pick<Store<State>, 'get' | 'subscribe'>;

export interface LiveStore<State> {
  /** The state of a room, or of the device where the id is null; without an id the one in which each begins. */
  of(roomID: string | null | undefined): Readable<State>;
  change(roomID: string | null, part: Partial<State>): void;
  /** Reads the fields of a payload, each as a value or as its JSON text. */
  read(payload: unknown): Partial<State>;
  /** Updates the state with the fields of a payload; missing ones stay. */
  receive(roomID: string | null, payload: unknown): void;
  /** Resets the states of all rooms that were left. */
  forgetRoomsBut(roomID: string | null): void;
}

/** A part of the state of the live rooms, for each room or for the whole device. */
export function createLiveStore<State extends object>(fields: Fields<State>): LiveStore<State> {
  const names = Object.keys(fields) as (keyof State & string)[];
  const initial = Object.fromEntries(names.map((name) => [name, fields[name].initial])) as State;
  const nothing: Readable<State> = { get: () => initial, subscribe: () => () => undefined };
  const rooms = new Map<string | null, Store<State>>();

  function createRoom(): Store<State> {
    const { subscribe, ...room } = createStore(initial);
    return { ...room, subscribe: (listener) => subscribe(shielded(listener)) };
  }
  const roomOf = (roomID: string | null) => {
    const room = rooms.get(roomID) ?? createRoom();
    rooms.set(roomID, room);
    return room;
  };
  const change = (roomID: string | null, part: Partial<State>) =>
    roomOf(roomID).set((current) => {
      const isNews = names.some((name) => name in part && !Object.is(part[name], current[name]));
      return isNews ? { ...current, ...part } : current;
    });

  function read(payload: unknown): Partial<State> {
    const given = parseIfJson(payload);
    const part: Partial<State> = {};
    if (!(given instanceof Object)) return part;
    for (const name of names) {
      if (!Object.hasOwn(given, name)) continue;
      const value = fields[name].read((given as Record<string, unknown>)[name]);
      if (value !== undefined) part[name] = value;
    }
    return part;
  }

  return {
    of: (roomID) => (roomID === undefined || roomID === '' ? nothing : roomOf(roomID)),
    change,
    read,
    receive: (roomID, payload) => change(roomID, read(payload)),
    forgetRoomsBut(roomID) {
      // Reset, not deleted: screens may still be subscribed.
      for (const [id, room] of rooms) if (id !== null && id !== roomID) room.set(initial);
    },
  };
}
