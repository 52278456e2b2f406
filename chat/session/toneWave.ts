const SAMPLE_RATE = 22_050;
const SAMPLES = 7056;
const HEADER_BYTES = 44;

/** Two notes, each of a lower and a higher frequency in Hz. */
const NOTES = [
  { low: 698.46, high: 1046.5, level: 1 },
  { low: 880, high: 1318.5, level: 0.82 },
] as const;
const FIRST_NOTE_ENDS = Math.floor(0.52 * SAMPLES);

/** One sample of the tone, from -1 to 1. */
function sampleAt(index: number): number {
  const time = index / SAMPLE_RATE;
  const { low, high, level } = NOTES[index < FIRST_NOTE_ENDS ? 0 : 1];
  // Without a soft beginning and end the speaker clicks.
  const envelope = Math.min(1, index / 180) * Math.min(1, (SAMPLES - index) / 340);
  const vibrato = 1 + 0.003 * Math.sin(2 * Math.PI * 5.2 * time);
  const wave = (frequency: number) => Math.sin(2 * Math.PI * frequency * vibrato * time);
  const value = (wave(low) * 0.72 + wave(high) * 0.28) * 0.23 * envelope;
  return value * level * (1 - (0.2 * index) / SAMPLES);
}

/** The message tone as a WAV file of a third of a second. */
export function createToneWave(): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(HEADER_BYTES + SAMPLES * 2);
  const view = new DataView(bytes.buffer);
  const text = (at: number, value: string) => bytes.set(new TextEncoder().encode(value), at);
  text(0, 'RIFF');
  view.setUint32(4, bytes.length - 8, true);
  text(8, 'WAVEfmt ');
  view.setUint32(16, 16, true);
  view.setUint16(20, 1, true); // PCM
  view.setUint16(22, 1, true); // one channel
  view.setUint32(24, SAMPLE_RATE, true);
  view.setUint32(28, SAMPLE_RATE * 2, true);
  view.setUint16(32, 2, true);
  view.setUint16(34, 16, true);
  text(36, 'data');
  view.setUint32(40, SAMPLES * 2, true);
  for (let index = 0; index < SAMPLES; index += 1) {
    view.setInt16(HEADER_BYTES + index * 2, Math.trunc(sampleAt(index) * 32_767), true);
  }
  return bytes;
}
