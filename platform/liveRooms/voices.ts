import type { AudioChangerType, AudioReverbType } from './codes';
import type { Voice } from './effects.types';

/** The pitch of each voice effect, as a factor. */
const PITCHES: Readonly<Partial<Record<AudioChangerType, number>>> = {
  CHILD: 1.3,
  LITTLE_GIRL: 1.5,
  MAN: 0.78,
  ETHEREAL: 1.1,
};

export interface Echo {
  /** The length of the echo. */
  seconds: number;
  /** How much of it is heard beside the voice. */
  share: number;
  /** Higher frequencies are damped; in Hz. */
  highest: number;
}
const HALL: Echo = { seconds: 2.6, share: 0.5, highest: 9000 };
const ECHOES: Readonly<Partial<Record<AudioReverbType, Echo>>> = {
  KTV: { seconds: 1.4, share: 0.35, highest: 8000 },
  DEEP: { seconds: 2, share: 0.45, highest: 1200 },
  LOUD: HALL,
  METALLIC: { seconds: 0.12, share: 0.8, highest: 12_000 },
};

/** The pitch and echo of the chosen voice effect; a pitch of 1 changes nothing. */
export const voiceEffectOf = ({ audioChangerType, audioReverbType }: Voice) => ({
  pitch: PITCHES[audioChangerType] ?? 1,
  echo: ECHOES[audioReverbType] ?? (audioChangerType === 'ETHEREAL' ? HALL : undefined),
});
