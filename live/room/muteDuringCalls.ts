import { callOverlay } from '@/calls/callOverlay';
import { useStore } from '@/foundation/flow/store';

/** Whether a call is connected; what is said in it must not be heard in the live. */
export const isInCall = (): boolean => callOverlay.get().connectedAt !== null;
export const useIsInCall = (): boolean =>
  useStore(callOverlay, ({ connectedAt }) => connectedAt !== null);

/** Mutes the live during a call. Returns a function that stops this. */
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

/** The microphone of a person in a live. */
interface LiveMicrophone {
  /** Calls `listener` whenever the microphone may have changed. Returns a function that stops it. */
  subscribe(listener: () => void): () => void;
  isOn(): boolean;
  turn(isOn: boolean): void;
  /**
   * Whether the microphone comes back on after a call, which may have turned it off; undefined while that isn't
   * known.
   */
  returns(wasOn: boolean): boolean | undefined;
}

/** Turns off the microphone in the live during a call. Returns a function that stops this. */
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
      // The microphone may also be turned on during the call.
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
