import { callOverlay } from '@/calls/callOverlay';
import type { JoinedRoom } from '@/platform/rooms/rooms.types';

/** Two hear each other, and nobody else is meant to. */
export const isInCall = (): boolean => callOverlay.get().connectedAt !== null;

/** Whoever talks to somebody doesn't hear the live meanwhile. Gives what ends this. */
export function silenceDuringCalls({ setVolume }: Pick<JoinedRoom, 'setVolume'>): () => void {
  const look = () => setVolume(isInCall() ? 0 : 1);
  look();
  return callOverlay.subscribe(look);
}

interface OnAir {
  line: Pick<JoinedRoom, 'now' | 'setMicrophone'>;
  isOnAir(): boolean;
  wantsMicrophone(): boolean;
}

/** Whoever takes a call while on air isn't heard in the live until it is over. Gives what ends this. */
export function hushDuringCalls({ line, isOnAir, wantsMicrophone }: OnAir): () => void {
  let isHushed = false;
  const turn = (isOn: boolean) =>
    line
      .setMicrophone(isOn)
      .catch((error: unknown) => console.warn('[LiveKitLive] microphone', error));
  const look = () => {
    const { line: state, me } = line.now.get();
    if (!isOnAir() || state === 'gone') return;
    if (isInCall()) {
      isHushed = true;
      // It may come on air, or be turned on, long after the call has begun.
      if (me.isMicrophoneOn) void turn(false);
    } else if (isHushed && state === 'here') {
      isHushed = false;
      if (wantsMicrophone()) void turn(true);
    }
  };
  const stops = [line.now.subscribe(look), callOverlay.subscribe(look)];
  return () => stops.forEach((stop) => stop());
}
