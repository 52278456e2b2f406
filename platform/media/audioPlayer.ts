import { createAudioPlayer as createNativePlayer, setAudioModeAsync } from 'expo-audio';
import type { AudioPlayer } from './audioPlayer.types';

export type { AudioPlayer } from './audioPlayer.types';

export function createAudioPlayer(): AudioPlayer {
  const player = createNativePlayer(null, { updateInterval: 100 });
  return {
    async play(uri) {
      player.replace({ uri });
      player.play();
    },
    stop: () => player.pause(),
    subscribe(listener) {
      const subscription = player.addListener('playbackStatusUpdate', (status) => {
        const { currentTime, duration, didJustFinish } = status;
        listener({ position: currentTime, duration, isFinished: didJustFinish });
      });
      return () => subscription.remove();
    },
  };
}

/** Held to the ear, a recording is heard by its listener alone. */
export const playThroughEarpiece = (isAtEar: boolean): Promise<void> =>
  setAudioModeAsync({ shouldRouteThroughEarpiece: isAtEar });
