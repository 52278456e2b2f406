import { useEffect } from 'react';
import { hushDuringCalls, isInCall, silenceDuringCalls } from '@/live/room/callsArePrivate';
import { deviceStore, useDeviceState } from '../stores/deviceState';
import { liveListStore } from '../stores/liveListState';

const device = deviceStore.of(null);

/** Whoever takes a call neither hears the room nor is heard there until it is over. */
export function useQuietCalls(): void {
  const { openLocalMicrophone, closeLocalMicrophone, setOutputVolume } = useDeviceState();
  useEffect(() => {
    const stops = [
      silenceDuringCalls((volume) => void setOutputVolume({ volume: 100 * volume })),
      hushDuringCalls({
        subscribe: device.subscribe,
        isOn: () => device.get().microphoneStatus === 'ON',
        turn: (isOn) => void (isOn ? openLocalMicrophone() : closeLocalMicrophone()),
        returns: (wasOn) => wasOn && liveListStore.of(null).get().currentLive !== null,
      }),
    ];
    return () => {
      stops.forEach((stop) => stop());
      if (isInCall()) void setOutputVolume({ volume: 100 });
    };
  }, [openLocalMicrophone, closeLocalMicrophone, setOutputVolume]);
}
