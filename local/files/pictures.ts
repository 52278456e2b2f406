import { crc32 } from 'node:zlib';
import { MOST_POINTS } from '@/platform/im/constants';

const PNG = Buffer.from('89504e470d0a1a0a', 'hex');

/** Chunks of a picture at most. Real ones have fewer, and to read a million would hold everybody up. */
const MOST_CHUNKS = 20_000;

/** Whether all chunks of a PNG are complete, each with the right checksum. */
function isWholePng(bytes: Buffer): boolean {
  for (
    let at = PNG.length, chunks = 0;
    at + 12 <= bytes.length && chunks < MOST_CHUNKS;
    chunks += 1
  ) {
    const end = at + 12 + bytes.readUInt32BE(at);
    if (end > bytes.length) return false;
    if (crc32(bytes.subarray(at + 4, end - 4)) !== bytes.readUInt32BE(end - 4)) return false;
    if (bytes.toString('latin1', at + 4, at + 8) === 'IEND') return true;
    at = end;
  }
  return false;
}

/** Whether the segments of a JPEG lead to its data, which ends with a mark of its own. */
function isWholeJpeg(bytes: Buffer): boolean {
  for (let at = 2, chunks = 0; at + 4 <= bytes.length && chunks < MOST_CHUNKS; chunks += 1) {
    if (bytes[at] !== 0xff) return false;
    const marker = bytes[at + 1];
    if (marker === 0xda) return bytes.lastIndexOf(Buffer.from([0xff, 0xd9])) > at;
    at += marker === 0xff ? 1 : 2 + bytes.readUInt16BE(at + 2);
  }
  return false;
}

/** Whether these bytes are a picture that a phone can draw, and nothing of it is missing. */
export function isWholePicture(bytes: Buffer): boolean {
  const begins = (text: string, at = 0) => bytes.toString('latin1', at, at + text.length) === text;
  if (bytes.subarray(0, PNG.length).equals(PNG)) return isWholePng(bytes);
  if (begins('\xff\xd8')) return isWholeJpeg(bytes);
  if (begins('GIF8')) return bytes.length > 13 && bytes.lastIndexOf(0x3b) > 13;
  return begins('RIFF') && begins('WEBP', 8) && bytes.readUInt32LE(4) + 8 <= bytes.length;
}

/** Stands for a size that can't be read: such pictures count as too large. */
const HIDDEN = Number.MAX_SAFE_INTEGER;

/** Markers that carry a JPEG's size; the three left out between them mean something else. */
const isJpegSize = (marker: number) =>
  marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);

/** These stand alone, without a length. */
const isBareJpegMark = (marker: number) => marker === 0x01 || (marker >= 0xd0 && marker <= 0xd7);

function jpegPoints(bytes: Buffer): number {
  for (let at = 2; at + 9 <= bytes.length && bytes[at] === 0xff;) {
    const marker = bytes[at + 1] ?? 0;
    if (isJpegSize(marker)) return bytes.readUInt16BE(at + 5) * bytes.readUInt16BE(at + 7);
    if (marker === 0xff) at += 1;
    else at += isBareJpegMark(marker) ? 2 : 2 + bytes.readUInt16BE(at + 2);
  }
  return HIDDEN;
}

/** The points of a GIF, also of a first frame that is larger than the picture: browsers make room for that. */
function gifPoints(bytes: Buffer): number {
  const [width, height, flags = 0] = [bytes.readUInt16LE(6), bytes.readUInt16LE(8), bytes[10]];
  const colors = flags & 0x80 ? 3 * 2 ** ((flags & 7) + 1) : 0;
  let at = 13 + colors;
  while (bytes[at] === 0x21) {
    at += 2;
    while (bytes[at]) at += 1 + (bytes[at] ?? 0);
    at += 1;
  }
  if (bytes[at] !== 0x2c || at + 9 > bytes.length) return HIDDEN;
  const right = bytes.readUInt16LE(at + 1) + bytes.readUInt16LE(at + 5);
  const bottom = bytes.readUInt16LE(at + 3) + bytes.readUInt16LE(at + 7);
  return Math.max(width, right) * Math.max(height, bottom);
}

/** The points of an AVIF. Its parts may have sizes of their own; the whole is the largest. */
function avifPoints(bytes: Buffer): number {
  let points = 0;
  for (let at = bytes.indexOf('ispe'); at >= 0; at = bytes.indexOf('ispe', at + 4)) {
    if (at + 16 > bytes.length) break;
    points = Math.max(points, bytes.readUInt32BE(at + 8) * bytes.readUInt32BE(at + 12));
  }
  return points || HIDDEN;
}
const isAvif = (bytes: Buffer) =>
  bytes.toString('latin1', 4, 8) === 'ftyp' &&
  /avi[fs]/.test(bytes.toString('latin1', 8, Math.min(bytes.readUInt32BE(0), 1024)));

const bmpPoints = (bytes: Buffer) =>
  bytes.readUInt32LE(14) === 12
    ? bytes.readUInt16LE(18) * bytes.readUInt16LE(20)
    : Math.abs(bytes.readInt32LE(18) * bytes.readInt32LE(22));

function webpPoints(bytes: Buffer): number {
  switch (bytes.toString('latin1', 12, 16)) {
    case 'VP8X':
      return (1 + bytes.readUIntLE(24, 3)) * (1 + bytes.readUIntLE(27, 3));
    case 'VP8L': {
      const size = bytes.readUInt32LE(21);
      return (1 + (size & 0x3fff)) * (1 + ((size >>> 14) & 0x3fff));
    }
    default:
      return (bytes.readUInt16LE(26) & 0x3fff) * (bytes.readUInt16LE(28) & 0x3fff);
  }
}

export const isTooLargeToDraw = (points: number) => points > MOST_POINTS;

/** The points of a picture, by the beginning of its file; 0 if it is none, or has a format that nobody sends. */
export function pointsOf(bytes: Buffer): number {
  if (bytes.length < 30) return 0;
  if (bytes.subarray(0, PNG.length).equals(PNG)) {
    return bytes.readUInt32BE(16) * bytes.readUInt32BE(20);
  }
  if (bytes.readUInt16BE(0) === 0xffd8) return jpegPoints(bytes);
  const mark = bytes.toString('latin1', 0, 4);
  if (mark === 'GIF8') return gifPoints(bytes);
  if (mark.startsWith('BM')) return bmpPoints(bytes);
  if (isAvif(bytes)) return avifPoints(bytes);
  return mark === 'RIFF' && bytes.toString('latin1', 8, 12) === 'WEBP' ? webpPoints(bytes) : 0;
}
