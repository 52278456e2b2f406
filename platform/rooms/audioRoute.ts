import { setAudioModeAsync } from 'expo-audio';
import { createStore } from '@/foundation/flow/store';

/** Whether a call or live has the phone's sound: nothing else may change where it comes out then. */
export const isAudioRouteHeld = createStore(false);

let isAtEar = false;

/** Plays a recording through the earpiece, so that only its listener hears it. Does nothing during a call. */
export async function playThroughEarpiece(isWanted: boolean): Promise<void> {
  if (isAudioRouteHeld.get()) return;
  isAtEar = isWanted;
  await setAudioModeAsync({ shouldRouteThroughEarpiece: isWanted });
}

/** A call restores the route that it has found, so a recording's earpiece has to be switched off before. */
export async function holdAudioRoute(): Promise<void> {
  isAudioRouteHeld.set(true);
  if (!isAtEar) return;
  isAtEar = false;
  await setAudioModeAsync({ shouldRouteThroughEarpiece: false });
}
