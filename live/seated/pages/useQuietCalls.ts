import { useEffect, useRef } from 'react';
import { callOverlay } from '@/calls/callOverlay';
import { useStore } from '@/foundation/flow/store';
import { useDeviceState } from '../stores/deviceState';

/** Whoever takes a call neither hears the room nor is heard there until it is over. */
export function useQuietCalls(isInRoom: boolean): void {
  const isInCall = useStore(callOverlay, ({ connectedAt }) => connectedAt !== null);
  const { microphoneStatus, openLocalMicrophone, closeLocalMicrophone, setOutputVolume } =
    useDeviceState();
  useEffect(() => {
    if (!isInCall) return undefined;
    void setOutputVolume({ volume: 0 });
    return () => void setOutputVolume({ volume: 100 });
  }, [isInCall, setOutputVolume]);
  const isHushed = useRef(false);
  useEffect(() => {
    if (isInCall && microphoneStatus === 'ON') {
      isHushed.current = true;
      void closeLocalMicrophone();
    }
    if (isInCall || !isHushed.current) return;
    isHushed.current = false;
    if (isInRoom) void openLocalMicrophone();
  }, [isInCall, isInRoom, microphoneStatus, openLocalMicrophone, closeLocalMicrophone]);
}
