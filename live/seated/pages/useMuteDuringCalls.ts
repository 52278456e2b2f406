import { useEffect } from 'react';
import {
  muteMicrophoneDuringCalls,
  isInCall,
  muteSoundDuringCalls,
} from '@/live/room/muteDuringCalls';
import { deviceStore, liveListStore } from '@/platform/liveRooms/liveStates';
import { useDeviceState } from '@/live/seated/stores/deviceState';

const device = deviceStore.of(null);
const present = liveListStore.of(null);

/** Mutes the room and the user's microphone during a call. */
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
