/*
 * Builds a Web Audio graph that leads a microphone track through an optional change of pitch and
 * an optional echo, then splits it into a track to send and a monitor for the owner's ear. A stage
 * that the voice doesn't need is left out, and its input goes straight on. The settings are read
 * once, while the graph is built, so other settings need a new graph.
 */
import type { Voice } from './effects.types';
import { voiceEffectOf, type Echo } from './voices';

/** A grain of sound; two of them take turns, so that their seams are not heard. */
const GRAIN_S = 0.08;

/**
 * `part` runs from 0 to just below 1, so a looped buffer doesn't play its end value twice.
 */
const bufferOf = (sound: AudioContext, seconds: number, valueAt: (part: number) => number) => {
  const length = Math.floor(sound.sampleRate * seconds);
  const buffer = sound.createBuffer(1, length, sound.sampleRate);
  buffer.getChannelData(0).forEach((_, at, data) => (data[at] = valueAt(at / length)));
  return buffer;
};

/** Plays short pieces faster or slower than they came. */
function createPitch(sound: AudioContext, input: AudioNode, ratio: number) {
  const output = sound.createGain();
  // A changing delay shifts the pitch by its slope. For a ratio of 1.5 the delay falls from 0.04 s
  // to 0 within a grain of 0.08 s, so sound is read 1 + 0.5 times as fast. For 0.75 it grows from
  // 0 to 0.02 s, which gives 1 - 0.25.
  const reach = Math.abs(ratio - 1) * GRAIN_S;
  const delays = bufferOf(sound, GRAIN_S, (part) => reach * (ratio > 1 ? 1 - part : part));
  // Silent at both ends, where the delay jumps back. Half a grain apart, the two curves add up to
  // 1 (sin² + cos²), so the loudness stays even.
  const volumes = bufferOf(sound, GRAIN_S, (part) => Math.sin(Math.PI * part) ** 2);
  const begin = sound.currentTime + 0.02;
  const sources = [0, GRAIN_S / 2].flatMap((offset) => {
    const delay = sound.createDelay(1);
    delay.delayTime.value = 0;
    const volume = sound.createGain();
    // A connected source is added to the parameter's own value, so the default gain of 1 would
    // spoil the curve.
    volume.gain.value = 0;
    input.connect(delay).connect(volume).connect(output);
    return (
      [
        [delays, delay.delayTime],
        [volumes, volume.gain],
      ] as const
    ).map(([buffer, target]) => {
      const source = new AudioBufferSourceNode(sound, { buffer, loop: true });
      source.connect(target);
      // One start time, slightly ahead, keeps delays and volumes in step; `offset` lets the second
      // grain begin in the middle of its buffers.
      source.start(begin, offset);
      return source;
    });
  });
  return { output, stop: () => sources.forEach((source) => source.stop()) };
}

function addEcho(sound: AudioContext, input: AudioNode, { seconds, share, highest }: Echo) {
  const output = sound.createGain();
  // The echo is noise that fades out: halfway through, its range has shrunk to 0.5³ = 0.125.
  const echo = new ConvolverNode(sound, {
    buffer: bufferOf(sound, seconds, (part) => (Math.random() * 2 - 1) * (1 - part) ** 3),
  });
  const dull = new BiquadFilterNode(sound, { type: 'lowpass', frequency: highest });
  // The direct sound gives way by half of the echo's share: with 0.4, it plays at 0.8 and the echo
  // at 0.4.
  input.connect(new GainNode(sound, { gain: 1 - share / 2 })).connect(output);
  input
    .connect(echo)
    .connect(dull)
    .connect(new GainNode(sound, { gain: share }))
    .connect(output);
  return output;
}

/** A microphone's way through the chosen effects into the room, and to its owner's ear. */
export function createVoiceGraph(sound: AudioContext, track: MediaStreamTrack, voice: Voice) {
  const { isEarMonitorOpened, earMonitorVolume, captureVolume } = voice;
  const { pitch: ratio, echo } = voiceEffectOf(voice);
  const microphone = sound.createMediaStreamSource(new MediaStream([track]));
  const pitch = ratio === 1 ? undefined : createPitch(sound, microphone, ratio);
  const dry = pitch?.output ?? microphone;
  const output = echo ? addEcho(sound, dry, echo) : dry;
  const sent = sound.createMediaStreamDestination();
  output.connect(new GainNode(sound, { gain: captureVolume / 100 })).connect(sent);
  const ear = new GainNode(sound, { gain: isEarMonitorOpened ? earMonitorVolume / 100 : 0 });
  output.connect(ear).connect(sound.destination);
  void sound.resume();
  return {
    track: sent.stream.getAudioTracks()[0],
    // The audio context was passed in and stays open; just this graph's sources and connections
    // end.
    close() {
      pitch?.stop();
      microphone.disconnect();
      ear.disconnect();
    },
  };
}
