import { readAs, type Schema } from '@/foundation/schemas/schemas';
import { parseIfJson } from '@/platform/liveRooms/fields';
import { liveRooms } from '@/platform/liveRooms/liveRooms';
import type { LiveStoreName } from '@/platform/liveRooms/liveStates';
import type { LiveStore } from '@/platform/liveRooms/liveStore';

/** Hears the events of a room, each until the given function is called: an effect can return it. */
export const createLiveEvents =
  <Events extends object>(
    store: LiveStoreName,
    payloads: { readonly [Name in keyof Events]: Schema<Events[Name]> },
  ) =>
  (roomID: string | null = null) =>
  <Name extends keyof Events & string>(name: Name, callback: (payload: Events[Name]) => void) =>
    liveRooms.addListener({ store, name, roomID }, (payload) => {
      const read = readAs(payloads[name], parseIfJson(payload) ?? {});
      if (read === undefined) console.warn(`[LiveRooms] ${name} could not be read`);
      else callback(read);
    });

/** Hears each change of a field of a state, also where nothing is drawn. */
export const createStateEvents =
  <State>(store: LiveStore<State>) =>
  (roomID: string | null | undefined = null) =>
  (name: keyof State & string, callback: (state: State) => void) => {
    const room = store.of(roomID);
    let before = room.get()[name];
    return room.subscribe(() => {
      const state = room.get();
      if (Object.is(state[name], before)) return;
      before = state[name];
      callback(state);
    });
  };
