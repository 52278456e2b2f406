import type { EncodedAudioPacketSource, EncodedPacket } from 'mediabunny';

/** Longer than any piece of sound lasts. */
const GAP_S = 0.07;

/**
 * Adds sound to a film, also where the microphone was off for a while. The film's writer gives every piece behind
 * a gap the length of that gap, until two pieces stand together: the second one is no place to begin at.
 */
export function createAudioWriter(source: EncodedAudioPacketSource) {
  let last = 0;
  let isBehindGap = false;
  return (packet: EncodedPacket, meta: EncodedAudioChunkMetadata): Promise<void> => {
    const added = isBehindGap ? packet.clone({ type: 'delta' }) : packet;
    isBehindGap = packet.timestamp - last > GAP_S;
    last = packet.timestamp;
    return source.add(added, meta);
  };
}
