import { numberMapField } from './fields';
import { createLiveStore, useLiveStore } from './liveStore';

/** Apart from the seats: it changes with every word. */
const speakingStore = createLiveStore('LiveSeatStore', {
  /** How loudly, from 0 to 100, by user id. Nobody who is silent. */
  speakingUsers: numberMapField(),
});

export const useSpeakingUsers = (liveID: string | null | undefined) =>
  useLiveStore(speakingStore, liveID).speakingUsers;
