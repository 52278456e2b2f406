/*
 * Polls the sound levels of the media rooms and writes them, as whole percents by person, to the
 * seat state of the current live. Hearers share one timer: the first `follow` starts it, and it
 * stops when the last of them has left.
 */
import { liveListStore, liveSeatStore } from './liveStates';
import type { createMediaRooms } from './mediaRooms';

const LOOK_EVERY_MS = 500;
/** In percent; below it a room hums by itself. */
const LOWEST = 2;

/** Measures who is speaking and how loudly, from 0 to 100, as long as there are listeners. */
export function createSpeakerMonitor(media: ReturnType<typeof createMediaRooms>) {
  let hearers = 0;
  let timer: ReturnType<typeof setInterval> | undefined;
  let told = '';

  const reportSpeakers = async () => {
    const { currentLive } = liveListStore.of(null).get();
    const levels = await media.levels();
    // Rounding comes before the filter: 0.016 becomes 2 and stays, 0.014 becomes 1 and is dropped.
    const speakers = [...levels]
      .map(([person, level]): [string, number] => [person, Math.round(100 * level)])
      .filter(([, level]) => level >= LOWEST);
    const speakingUsers = Object.fromEntries(speakers);
    const news = JSON.stringify(speakingUsers);
    // Without a current live `told` stays as it is, so the same levels can still be reported once
    // there is one.
    if (!currentLive || news === told) return;
    told = news;
    liveSeatStore.change(currentLive.liveID, { speakingUsers });
  };
  return {
    follow() {
      hearers += 1;
      timer ??= setInterval(() => {
        reportSpeakers().catch((error: unknown) => console.warn('[LiveRooms] levels', error));
      }, LOOK_EVERY_MS);
      return () => {
        hearers -= 1;
        if (hearers > 0) return;
        clearInterval(timer);
        timer = undefined;
        // Even silence is told as '{}', so the empty text lets the first look of the next timer
        // through.
        told = '';
      };
    },
  };
}
