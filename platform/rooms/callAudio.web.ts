import { Asset } from 'expo-asset';
import ring from '@/assets/calls/ring.mp3';
import ringback from '@/assets/calls/ringback.mp3';
import type { CallAudio } from './callAudio.types';

let tone: HTMLAudioElement | undefined;

function play(source: number): void {
  stopTones();
  tone = new Audio(Asset.fromModule(source).uri);
  tone.loop = true;
  // Refused where nobody has touched the page yet; the call is seen all the same.
  tone.play().catch(() => undefined);
}

function stopTones(): void {
  tone?.pause();
  tone = undefined;
}

/** A browser chooses by itself where it sounds, and what it does with its screen. */
export const callAudio: CallAudio = {
  async begin({ isCalling }) {
    if (isCalling) play(ringback);
  },
  hasSpeakerChoice: false,
  async setCallSpeaker() {},
  playAloud: async () => true,
  playRingtone: () => play(ring),
  stopTones,
  endAtEar() {},
  keepAwake() {},
  end: stopTones,
};
