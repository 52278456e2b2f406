import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { OpusDecoder } from 'opus-decoder';
import { readWebm, secondsOf } from './webm.mjs';

const WEBM = 0x1a45dfa3;
/** A voice message lasts a minute; a file may last for days. */
const LONGEST_S = 300;
/** Zeros of the filter on each side: more sound better, fewer are quicker. */
const REACH = 8;

function requireShort(seconds) {
  if (!(seconds <= LONGEST_S)) throw new Error('too long');
}

const require = createRequire(import.meta.url);
let openOther;

/** M4A, MP3, WAV and what else phones record. */
async function decodeOther(bytes) {
  if (!openOther) {
    // The package was written for browsers, and looks for `require` and `__dirname`.
    globalThis.require ??= require;
    globalThis.__dirname ??= '.';
    const { getAudioDecoder } = require('@humansignal/audio-file-decoder');
    const code = readFileSync(
      require.resolve('@humansignal/audio-file-decoder/decode-audio.wasm'),
      'base64',
    );
    openOther = (buffer) => getAudioDecoder(`data:application/wasm;base64,${code}`, buffer);
  }
  const decoder = await openOther(Uint8Array.from(bytes).buffer);
  // The package adds listeners for uncaught errors each time, which would end the process.
  process.removeAllListeners('uncaughtException');
  process.removeAllListeners('unhandledRejection');
  try {
    requireShort(decoder.duration);
    // Limited here, too: a file may hold more than it says.
    return { samples: decoder.decodeAudioData(0, LONGEST_S).slice(), rate: decoder.sampleRate };
  } finally {
    decoder.dispose();
  }
}

async function decodeWebm(bytes) {
  const { frames, channels } = readWebm(bytes);
  requireShort(secondsOf(frames));
  const decoder = new OpusDecoder({
    channels,
    streamCount: 1,
    coupledStreamCount: channels - 1,
    channelMappingTable: [0, 1].slice(0, channels),
  });
  await decoder.ready;
  try {
    const { channelData, samplesDecoded, sampleRate: rate } = decoder.decodeFrames(frames);
    const samples = new Float32Array(samplesDecoded);
    for (const channel of channelData) {
      for (let at = 0; at < samplesDecoded; at += 1) samples[at] += channel[at] / channels;
    }
    return { samples, rate };
  } finally {
    decoder.free();
  }
}

/** The same sound at another rate, through a windowed sinc. */
function resample(input, from, to) {
  if (from === to) return input;
  const step = from / to;
  const width = Math.max(1, step);
  const reach = REACH * width;
  return Float32Array.from({ length: Math.floor(input.length / step) }, (_, at) => {
    const middle = at * step;
    const last = Math.min(input.length - 1, Math.floor(middle + reach));
    let sum = 0;
    let weights = 0;
    for (let near = Math.max(0, Math.ceil(middle - reach)); near <= last; near += 1) {
      const angle = (Math.PI * (near - middle)) / width;
      const sinc = angle === 0 ? 1 : Math.sin(angle) / angle;
      const weight = sinc * (0.5 + 0.5 * Math.cos(angle / REACH));
      sum += input[near] * weight;
      weights += weight;
    }
    return sum / weights;
  });
}

/** One channel of a recording at the given rate. */
export async function samplesOf(bytes, rate) {
  const isWebm = bytes.length > 4 && bytes.readUInt32BE(0) === WEBM;
  const sound = await (isWebm ? decodeWebm(bytes) : decodeOther(bytes));
  return resample(sound.samples, sound.rate, rate);
}
