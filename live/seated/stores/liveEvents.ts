import { readAs, type Schema } from '@/foundation/schemas/schemas';
import { parseIfJson } from '@/platform/liveRooms/fields';
import { liveRooms } from '@/platform/liveRooms/liveRooms';
import type { LiveStoreName } from '@/platform/liveRooms/liveStates';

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
