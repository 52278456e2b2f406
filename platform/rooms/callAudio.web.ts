import { Asset } from 'expo-asset';
import ring from '@/assets/calls/ring.mp3';
import ringback from '@/assets/calls/ringback.mp3';
import type { CallAudio } from './callAudio.types';

let tone: HTMLAudioElement | undefined;

function play(source: number): void {
  endTones();
  tone = new Audio(Asset.fromModule(source).uri);
  tone.loop = true;
  // Refused where nobody has touched the page yet; the call is seen all the same.
  tone.play().catch(() => undefined);
}

function endTones(): void {
  tone?.pause();
  tone = undefined;
}

/** A browser chooses by itself where it sounds, and what it does with its screen. */
export const callAudio: CallAudio = {
  async begin({ isCalling }) {
    if (isCalling) play(ringback);
  },
  hasSpeakerChoice: false,
  async setSpeaker() {},
  playAloud: async () => true,
  ring: () => play(ring),
  endTones,
  endAtEar() {},
  keepAwake() {},
  end: endTones,
};
