import { callOverlay } from '@/calls/callOverlay';
import type { JoinedRoom } from '@/platform/rooms/rooms.types';

/** Two hear each other, and nobody else is meant to. */
export const isInCall = (): boolean => callOverlay.get().connectedAt !== null;

interface OnAir {
  line: Pick<JoinedRoom, 'now' | 'setMicrophone'>;
  isOnAir(): boolean;
  wantsMicrophone(): boolean;
}

/** Whoever takes a call while on air isn't heard in the live until it is over. Gives what ends this. */
export function hushDuringCalls({ line, isOnAir, wantsMicrophone }: OnAir): () => void {
  let isHushed = false;
  const look = () => {
    if (isHushed === isInCall() || !isOnAir() || line.now.get().line !== 'here') return;
    isHushed = !isHushed;
    line
      .setMicrophone(!isHushed && wantsMicrophone())
      .catch((error: unknown) => console.warn('[LiveKitLive] microphone', error));
  };
  const stops = [line.now.subscribe(look), callOverlay.subscribe(look)];
  return () => stops.forEach((stop) => stop());
}
