import { crc32 } from 'node:zlib';

const PNG = Buffer.from('89504e470d0a1a0a', 'hex');

/** Every chunk as long as it says, with the right sum, up to the last one. */
function isWholePng(bytes: Buffer): boolean {
  for (let at = PNG.length; at + 12 <= bytes.length;) {
    const end = at + 12 + bytes.readUInt32BE(at);
    if (end > bytes.length) return false;
    if (crc32(bytes.subarray(at + 4, end - 4)) !== bytes.readUInt32BE(end - 4)) return false;
    if (bytes.toString('latin1', at + 4, at + 8) === 'IEND') return true;
    at = end;
  }
  return false;
}

/** From segment to segment up to the picture's data, which ends with a mark of its own. */
function isWholeJpeg(bytes: Buffer): boolean {
  for (let at = 2; at + 4 <= bytes.length;) {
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
