import { setAudioModeAsync } from 'expo-audio';
import { createStore } from '@/foundation/flow/store';

/** Whether a call or live has the phone's sound: nothing else may change where it comes out then. */
export const isAudioRouteHeld = createStore(false);

let isAtEar = false;

/** Held to the ear, a recording is heard by its listener alone. In a call it is heard where the call is. */
export async function playThroughEarpiece(isWanted: boolean): Promise<void> {
  if (isAudioRouteHeld.get()) return;
  isAtEar = isWanted;
  await setAudioModeAsync({ shouldRouteThroughEarpiece: isWanted });
}

/** Whoever holds the sound leaves it as found, which must not be a recording's place at the ear. */
export async function holdAudioRoute(): Promise<void> {
  isAudioRouteHeld.set(true);
  if (!isAtEar) return;
  isAtEar = false;
  await setAudioModeAsync({ shouldRouteThroughEarpiece: false });
}
