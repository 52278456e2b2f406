// The parts of a WebM file that hold others; only recordings of browsers are read here.
const HOLDERS = new Set([0x18538067, 0x1f43b675, 0x1654ae6b, 0xae, 0xe1, 0xa0]);
const CODEC = 0x86;
const CHANNELS = 0x9f;
const BLOCKS = new Set([0xa3, 0xa1]);

/** A number that tells its own length by its first bit. `isName` keeps that bit. */
function readNumber(bytes, at, isName) {
  const length = Math.clz32(bytes[at] ?? 0) - 23;
  if (length < 1 || length > 8) throw new Error('This WebM file is damaged');
  const whole = bytes.subarray(at + 1, at + length);
  const first = isName ? bytes[at] : bytes[at] & (0xff >> length);
  const value = whole.reduce((sum, byte) => sum * 256 + byte, first);
  // While it was recorded nobody knew how long it would be.
  const isOpenEnded = !isName && first === 0xff >> length && whole.every((byte) => byte === 0xff);
  return { length, value: isOpenEnded ? Infinity : value };
}

/** The Opus frames of a recording, in their order. */
export function readWebm(bytes) {
  const frames = [];
  let channels = 1;
  let codec = '';
  let at = 0;
  while (at < bytes.length - 1) {
    const name = readNumber(bytes, at, true);
    const size = readNumber(bytes, at + name.length, false);
    const start = at + name.length + size.length;
    const end = Math.min(start + size.value, bytes.length);
    if (name.value === CODEC) codec = bytes.toString('latin1', start, end);
    if (name.value === CHANNELS) channels = bytes[end - 1];
    // Before the sound stand the track's number, a time of two bytes and a byte of flags.
    if (BLOCKS.has(name.value)) {
      frames.push(bytes.subarray(start + readNumber(bytes, start, false).length + 3, end));
    }
    at = HOLDERS.has(name.value) ? start : end;
  }
  if (!codec.startsWith('A_OPUS')) throw new Error(`"${codec}" is not read here`);
  return { frames, channels };
}

/** By the first byte of an Opus frame: how long each sound in it lasts, in ms. */
const lengthOf = (first) => {
  const kind = first >> 3;
  if (kind < 12) return [10, 20, 40, 60][kind % 4];
  return kind < 16 ? [10, 20][kind % 2] : [2.5, 5, 10, 20][kind % 4];
};

/** The length of a recording, known before it is decoded: silence of many hours fits into a small file. */
export function secondsOf(frames) {
  const ms = frames.reduce((sum, [first = 0, second = 0]) => {
    const count = [1, 2, 2, second & 0x3f][first & 3];
    return sum + count * lengthOf(first);
  }, 0);
  return ms / 1000;
}
