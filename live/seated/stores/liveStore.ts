import { createStore, useStore, type Store } from '@/foundation/flow/store';
import { readAs, type Schema } from '@/foundation/schemas/schemas';
import { liveRooms } from '@/platform/liveRooms/liveRooms';
import { parseIfJson, type Field } from './fields';

type Fields<State> = { readonly [Name in keyof State]: Field<State[Name]> };
type Readable<State> = Pick<Store<State>, 'get' | 'subscribe'>;

export interface LiveStore<State> {
  /** The state of a room, or of the device; without a room's id the one in which it begins. */
  of(roomID: string | null | undefined): Readable<State>;
  /** As it was in the beginning, until the rooms tell something new. */
  clear(roomID: string | null): void;
  change(roomID: string | null, part: Partial<State>): void;
}

/**
 * Follows one of the states of the live rooms while somebody reads it. A payload may carry several of its
 * fields; those that it lacks stay.
 */
export function createLiveStore<State extends object>(
  store: string,
  fields: Fields<State>,
): LiveStore<State> {
  const names = Object.keys(fields) as (keyof State & string)[];
  const initial = Object.fromEntries(names.map((name) => [name, fields[name].initial])) as State;
  const nothing: Readable<State> = { get: () => initial, subscribe: () => () => undefined };
  const rooms = new Map<string | null, { state: Store<State>; shown: Readable<State> }>();

  const change = (state: Store<State>, part: Partial<State>) =>
    state.set((current) => {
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

  function openRoom(roomID: string | null) {
    const state = createStore(initial);
    const take = (payload: unknown) => change(state, read(payload));
    let readers = 0;
    let ends: (() => void)[] = [];
    const shown: Readable<State> = {
      get: state.get,
      subscribe(listener) {
        const stop = state.subscribe(listener);
        readers += 1;
        if (readers === 1) {
          ends = names.map((name) => liveRooms.addListener({ store, name, roomID }, take));
        }
        return () => {
          stop();
          readers -= 1;
          if (readers > 0) return;
          ends.forEach((end) => end());
          // What it was is no longer true when somebody comes back.
          state.set(initial);
        };
      },
    };
    return { state, shown };
  }

  const roomOf = (roomID: string | null) => {
    const room = rooms.get(roomID) ?? openRoom(roomID);
    rooms.set(roomID, room);
    return room;
  };

  return {
    of: (roomID) => (roomID === undefined || roomID === '' ? nothing : roomOf(roomID).shown),
    clear: (roomID) => roomOf(roomID).state.set(initial),
    change: (roomID, part) => change(roomOf(roomID).state, part),
  };
}

export const useLiveStore = <State>(
  store: LiveStore<State>,
  roomID: string | null | undefined,
): State => useStore(store.of(roomID));

/** Hears the events of a room, each until the given function is called: an effect can return it. */
export const createLiveEvents =
  <Events extends object>(
    store: string,
    payloads: { readonly [Name in keyof Events]: Schema<Events[Name]> },
  ) =>
  (roomID: string | null = null) =>
  <Name extends keyof Events & string>(name: Name, callback: (payload: Events[Name]) => void) =>
    liveRooms.addListener({ store, name, roomID }, (payload) => {
      const read = readAs(payloads[name], parseIfJson(payload) ?? {});
      if (read === undefined) console.warn(`[LiveRooms] ${name} could not be read`);
      else callback(read);
    });
