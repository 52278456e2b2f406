import { useEffect, useRef } from 'react';
import { callOverlay } from '@/calls/callOverlay';
import { useStore } from '@/foundation/flow/store';
import { useDeviceState } from '../stores/deviceState';

/** Whoever takes a call while on air isn't heard in the room until it is over. */
export function useHushedMicrophone(isInRoom: boolean): void {
  const isInCall = useStore(callOverlay, ({ connectedAt }) => connectedAt !== null);
  const { microphoneStatus, openLocalMicrophone, closeLocalMicrophone } = useDeviceState();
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
