import type { AudioPlayer } from './audioPlayer.types';

export type { AudioPlayer } from './audioPlayer.types';

export function createAudioPlayer(): AudioPlayer {
  const audio = new Audio();
  return {
    async play(uri) {
      audio.src = uri;
      try {
        await audio.play();
      } catch (error) {
        // Stopped, or followed by another sound, before it began.
        if (!(error instanceof DOMException && error.name === 'AbortError')) throw error;
      }
    },
    stop: () => audio.pause(),
    subscribe(listener) {
      const tell = () =>
        listener({
          position: audio.currentTime,
          duration: Number.isFinite(audio.duration) ? audio.duration : 0,
          isFinished: audio.ended,
        });
      const events = ['timeupdate', 'ended'] as const;
      for (const event of events) audio.addEventListener(event, tell);
      return () => events.forEach((event) => audio.removeEventListener(event, tell));
    },
  };
}

/** A browser has no earpiece. */
export const playThroughEarpiece = async (_isAtEar: boolean): Promise<void> => {};
