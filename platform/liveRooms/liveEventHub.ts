import type { LiveStoreListenerKey } from './liveRooms.types';
import { shielded } from './shielded';

type Hear = (payload: unknown) => void;

const wordOf = ({ store, name, roomID }: LiveStoreListenerKey) =>
  JSON.stringify([store, name, roomID]);

/** Events of the rooms that change no state, and their listeners. */
export function createLiveEventHub() {
  const listeners = new Map<string, Set<Hear>>();
  return {
    notifyListeners(key: LiveStoreListenerKey, payload: unknown) {
      for (const hear of [...(listeners.get(wordOf(key)) ?? [])]) hear(payload);
    },
    addListener(key: LiveStoreListenerKey, hear: Hear): () => void {
      const word = wordOf(key);
      // Wrapped, so that the same function may listen twice.
      const own = shielded(hear);
      const all = listeners.get(word) ?? new Set();
      listeners.set(word, all.add(own));
      return () => {
        all.delete(own);
        if (all.size === 0 && listeners.get(word) === all) listeners.delete(word);
      };
    },
  };
}
