import { callOverlay } from '@/calls/callOverlay';
import { useStore } from '@/foundation/flow/store';

/** Two hear each other, and nobody else is meant to. */
export const isInCall = (): boolean => callOverlay.get().connectedAt !== null;
export const useIsInCall = (): boolean =>
  useStore(callOverlay, ({ connectedAt }) => connectedAt !== null);

/** Whoever talks to somebody doesn't hear the live meanwhile. Gives what ends this. */
export function muteSoundDuringCalls(setVolume: (volume: 0 | 1) => void): () => void {
  let isSilent = false;
  const updateSound = () => {
    if (isInCall() === isSilent) return;
    isSilent = !isSilent;
    setVolume(isSilent ? 0 : 1);
  };
  updateSound();
  return callOverlay.subscribe(updateSound);
}

/** Somebody's microphone in a live. */
interface LiveMicrophone {
  /** Calls whenever it may have changed; gives the way to stop. */
  subscribe(listener: () => void): () => void;
  isOn(): boolean;
  turn(isOn: boolean): void;
  /** Whether it comes on after a call, which may have turned it off; nothing while nobody can tell. */
  returns(wasOn: boolean): boolean | undefined;
}

/** Whoever takes a call isn't heard in the live until it is over. Gives what ends this. */
export function muteMicrophoneDuringCalls({
  subscribe,
  isOn,
  turn,
  returns,
}: LiveMicrophone): () => void {
  let wasInCall = false;
  let wasOn = false;
  const updateMicrophone = () => {
    if (isInCall()) {
      wasInCall = true;
      // It may come on air, or be turned on, long after the call has begun.
      if (!isOn()) return;
      wasOn = true;
      turn(false);
      return;
    }
    const isBack = wasInCall ? returns(wasOn) : undefined;
    if (isBack === undefined) return;
    wasInCall = false;
    wasOn = false;
    if (isBack) turn(true);
  };
  updateMicrophone();
  const stops = [subscribe(updateMicrophone), callOverlay.subscribe(updateMicrophone)];
  return () => stops.forEach((stop) => stop());
}
