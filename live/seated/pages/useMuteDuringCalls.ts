import { useEffect } from 'react';
import {
  muteMicrophoneDuringCalls,
  isInCall,
  muteSoundDuringCalls,
} from '@/live/room/muteDuringCalls';
import { liveStates } from '@/platform/liveRooms/liveStates';
import { useDeviceState } from '../stores/deviceState';

const device = liveStates.DeviceStore.of(null);
const present = liveStates.LiveListStore.of(null);

/** Whoever takes a call neither hears the room nor is heard there until it is over. */
export function useMuteDuringCalls(): void {
  const { openLocalMicrophone, closeLocalMicrophone, setOutputVolume } = useDeviceState();
  useEffect(() => {
    const stops = [
      muteSoundDuringCalls((volume) => void setOutputVolume({ volume: 100 * volume })),
      muteMicrophoneDuringCalls({
        subscribe: device.subscribe,
        isOn: () => device.get().microphoneStatus === 'ON',
        turn: (isOn) => void (isOn ? openLocalMicrophone() : closeLocalMicrophone()),
        returns: (wasOn) => wasOn && present.get().currentLive !== null,
      }),
    ];
    return () => {
      stops.forEach((stop) => stop());
      if (isInCall()) void setOutputVolume({ volume: 100 });
    };
  }, [openLocalMicrophone, closeLocalMicrophone, setOutputVolume]);
}
