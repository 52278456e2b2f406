import type { LiveStoreListenerKey } from './liveRooms.types';

type Hear = (payload: unknown) => void;
type State = Readonly<Record<string, unknown>>;

const placeOf = (store: string, roomID: string | null) => JSON.stringify([store, roomID]);

/** What is known of the rooms and of this device, and who wants to hear of it. */
export function createStates() {
  const known = new Map<string, State>();
  const listeners = new Map<string, Set<Hear>>();
  const wordOf = ({ store, name, roomID }: LiveStoreListenerKey) =>
    `${placeOf(store, roomID)} ${name}`;
  const notifyListeners = (key: LiveStoreListenerKey, payload: unknown) => {
    for (const hear of [...(listeners.get(wordOf(key)) ?? [])]) hear(payload);
  };

  const get = (store: string, roomID: string | null): State =>
    known.get(placeOf(store, roomID)) ?? {};

  return {
    get,
    set(store: string, roomID: string | null, part: State) {
      known.set(placeOf(store, roomID), { ...get(store, roomID), ...part });
      for (const [name, value] of Object.entries(part)) {
        notifyListeners({ store, name, roomID }, { [name]: value });
      }
    },
    fire: notifyListeners,
    /** Rooms that somebody has left no longer tell how they are. */
    forgetRoomsBut(roomID: string) {
      for (const place of known.keys()) {
        if (!place.endsWith(',null]') && !place.endsWith(`,${JSON.stringify(roomID)}]`)) {
          known.delete(place);
        }
      }
    },
    addListener(key: LiveStoreListenerKey, hear: Hear): () => void {
      const word = wordOf(key);
      // Wrapped, so that the same function may listen twice.
      const own: Hear = (payload) => hear(payload);
      const all = listeners.get(word) ?? new Set();
      listeners.set(word, all.add(own));
      const state = get(key.store, key.roomID);
      if (key.name in state) own({ [key.name]: state[key.name] });
      return () => {
        all.delete(own);
        if (all.size === 0 && listeners.get(word) === all) listeners.delete(word);
      };
    },
  };
}
