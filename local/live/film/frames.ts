import { byteAt, payloadOf, unpackH264, unpackVp8 } from '@/local/rooms/forwarding/payloads';
import type { CodecName } from '@/local/rooms/forwarding/sdp';

/** One whole picture, or one piece of sound. */
export interface Frame {
  data: Uint8Array;
  isKey: boolean;
  /** Seconds on the sender's clock, which begins anywhere. */
  at: number;
}

/** The number of packets that wait for a late one before it counts as lost. */
const MOST_WAITING = 64;
/** More than any picture has; one that never ends must not fill the memory. */
const LARGEST_PICTURE = 4 * 1024 * 1024;
/**
 * Puts a track's packets in order and its pictures together. `lost` asks the sender for a whole
 * picture, again with each one that can't be used without it.
 */
export function createDepacketizer(codec: CodecName, lost: () => void) {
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
  /** A picture was lost: those that build on it are left out until the next whole one. */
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
