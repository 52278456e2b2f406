import { createAudioPlayer as createNativePlayer, setAudioModeAsync } from 'expo-audio';
import { isAudioRouteHeld } from '@/platform/rooms/audioRoute';
import type { AudioPlayer, AudioPlayerOptions } from './audioPlayer.types';

export { playThroughEarpiece } from '@/platform/rooms/audioRoute';
export type { AudioPlayer } from './audioPlayer.types';

const STATUS = 'playbackStatusUpdate';

/** Others' music goes on, and a phone that is set to silence stays silent. */
const AS_NOTICE = { interruptionMode: 'mixWithOthers', playsInSilentMode: false } as const;

/** The player of a recording. The phone has one audio mode for all, which a notice sound must not change meanwhile. */
let listenedTo: ReturnType<typeof createNativePlayer> | undefined;

export function createAudioPlayer({ isNotice = false }: AudioPlayerOptions = {}): AudioPlayer {
  const player = createNativePlayer(null, { updateInterval: 100 });
  const load = (uri: string) =>
    new Promise<void>((resolve, reject) => {
      const subscription = player.addListener(STATUS, ({ isLoaded, error }) => {
        if (!isLoaded && !error) return;
        subscription.remove();
        if (error) reject(new Error(error));
        else resolve();
      });
      player.replace({ uri });
      player.play();
    });
  return {
    async play(uri) {
      if (!isNotice) listenedTo = player;
      else if (isAudioRouteHeld.get() || listenedTo?.playing) return;
      else await setAudioModeAsync(AS_NOTICE);
      await load(uri);
    },
    stop: () => player.pause(),
    subscribe(listener) {
      const subscription = player.addListener(STATUS, (status) => {
        const { currentTime, duration, didJustFinish, error } = status;
        const isFinished = didJustFinish || Boolean(error);
        listener({ position: currentTime, duration, isFinished });
      });
      return () => subscription.remove();
    },
  };
}
