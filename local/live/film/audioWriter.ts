import type { EncodedAudioPacketSource, EncodedPacket } from 'mediabunny';

/** Packets that are further apart have a gap between them: none lasts as long. */
const GAP_S = 0.07;

/**
 * Adds sound to a film, also where the microphone was off for a while. The film's writer gives every packet behind a
 * gap the length of that gap, until two packets stand together: so the second one is marked as no key frame.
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
