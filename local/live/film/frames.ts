/** How the packets of a track are made up. */
export type Codec = 'h264' | 'vp8' | 'opus';

/** One whole picture, or one piece of sound. */
export interface Frame {
  data: Uint8Array;
  isKey: boolean;
  /** Seconds on the sender's clock, which begins anywhere. */
  at: number;
}

/** So many packets may wait for one that is late; then it counts as lost. */
const MOST_WAITING = 64;
/** No picture is as large; whoever sends one that never ends fills no memory. */
const LARGEST_PICTURE = 4 * 1024 * 1024;
const START_CODE = Buffer.from([0, 0, 0, 1]);

const byteAt = (bytes: Buffer, at: number) => bytes[at] ?? 0;
const pairAt = (bytes: Buffer, at: number) => (byteAt(bytes, at) << 8) | byteAt(bytes, at + 1);

function payloadOf(packet: Buffer): Buffer {
  const head = byteAt(packet, 0);
  let start = 12 + (head & 0x0f) * 4;
  if (head & 0x10) start += 4 + pairAt(packet, start + 2) * 4;
  const end = head & 0x20 ? packet.length - byteAt(packet, packet.length - 1) : packet.length;
  return packet.subarray(start, Math.max(start, end));
}

/** What a packet brings of a picture, and whether a piece of it begins here. */
interface Unpacked {
  parts: Buffer[];
  isKey: boolean;
  begins: boolean;
}

const isWholeH264 = (part: Buffer) => (byteAt(part, 0) & 0x1f) === 5;

function unpackH264(payload: Buffer): Unpacked {
  const kind = byteAt(payload, 0) & 0x1f;
  if (kind === 24) {
    const parts: Buffer[] = [];
    for (let at = 1; at + 2 < payload.length;) {
      const size = pairAt(payload, at);
      parts.push(START_CODE, payload.subarray(at + 2, at + 2 + size));
      at += 2 + size;
    }
    return { parts, isKey: parts.some(isWholeH264), begins: true };
  }
  if (kind !== 28) return { parts: [START_CODE, payload], isKey: kind === 5, begins: true };
  const second = byteAt(payload, 1);
  const begins = (second & 0x80) !== 0;
  const inner = second & 0x1f;
  const head = Buffer.from([(byteAt(payload, 0) & 0xe0) | inner]);
  const rest = payload.subarray(2);
  return { parts: begins ? [START_CODE, head, rest] : [rest], isKey: inner === 5, begins };
}

function unpackVp8(payload: Buffer): Unpacked {
  const head = byteAt(payload, 0);
  let start = 1;
  if (head & 0x80) {
    const has = byteAt(payload, 1);
    start = 2;
    if (has & 0x80) start += byteAt(payload, start) & 0x80 ? 2 : 1;
    if (has & 0x40) start += 1;
    if (has & 0x30) start += 1;
  }
  const begins = (head & 0x1f) === 0x10;
  const data = payload.subarray(start);
  return { parts: [data], isKey: begins && (byteAt(data, 0) & 1) === 0, begins };
}

/**
 * Puts a track's packets in order and its pictures together. `lost` asks the sender for a whole
 * picture, again with each one that can't be used without it.
 */
export function createDepacketizer(codec: Codec, lost: () => void) {
  const isSound = codec === 'opus';
  const clock = isSound ? 48_000 : 90_000;
  const unpack = codec === 'h264' ? unpackH264 : unpackVp8;
  const waiting = new Map<number, Buffer>();
  let next: number | undefined;
  let lastStamp: number | undefined;
  let stamp = 0;
  let parts: Buffer[] = [];
  let size = 0;
  let isKey = false;
  let begunAt: number | undefined;
  /** A piece of this picture is missing. */
  let isTorn = false;
  /** Until a whole picture comes, later ones that build on a lost one are left out. */
  let isBroken = !isSound;

  function restart(time?: number) {
    if (parts.length > 0) isBroken = true;
    begunAt = time;
    parts = [];
    size = 0;
    isKey = false;
    isTorn = false;
  }

  function read(packet: Buffer): Frame | undefined {
    const time = packet.readUInt32BE(4);
    if (lastStamp === undefined) stamp = time;
    else stamp += (time - lastStamp) | 0;
    lastStamp = time;
    const payload = payloadOf(packet);
    if (payload.length === 0) return undefined;
    const at = stamp / clock;
    if (isSound) return { data: payload, isKey: true, at };
    const found = unpack(payload);
    // A browser that has to send a whole picture drops the rest of the one it was sending.
    if (time !== begunAt) restart(time);
    if (parts.length === 0 && !found.begins) isTorn = true;
    size += payload.length;
    if (size > LARGEST_PICTURE) restart();
    parts.push(...found.parts);
    isKey ||= found.isKey;
    if (!(byteAt(packet, 1) & 0x80)) return undefined;
    const frame = { data: Buffer.concat(parts), isKey, at };
    parts = [];
    size = 0;
    if (isTorn) isBroken = true;
    else if (isKey) isBroken = false;
    if (isBroken) lost();
    return isBroken ? undefined : frame;
  }

  return function feed(packet: Buffer): Frame[] {
    if (packet.length < 12) return [];
    const sequence = packet.readUInt16BE(2);
    next ??= sequence;
    if (((sequence - next) & 0xffff) >= 0x8000) return [];
    waiting.set(sequence, packet);
    if (!waiting.has(next) && waiting.size > MOST_WAITING) {
      while (!waiting.has(next)) next = (next + 1) & 0xffff;
      restart();
      isBroken = !isSound;
    }
    const frames: Frame[] = [];
    for (let ready = waiting.get(next); ready; ready = waiting.get(next)) {
      waiting.delete(next);
      next = (next + 1) & 0xffff;
      const frame = read(ready);
      if (frame) frames.push(frame);
    }
    return frames;
  };
}
