import { Asset } from 'expo-asset';
import ring from '@/assets/calls/ring.mp3';
import ringback from '@/assets/calls/ringback.mp3';
import type { CallAudio } from './callAudio.types';

let tone: HTMLAudioElement | undefined;

function play(source: number): void {
  stopTones();
  tone = new Audio(Asset.fromModule(source).uri);
  tone.loop = true;
  // Refused before the user has touched the page; the call is still shown.
  tone.play().catch(() => undefined);
}

function stopTones(): void {
  tone?.pause();
  tone = undefined;
}

/** A browser handles the audio route and the screen by itself. */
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
