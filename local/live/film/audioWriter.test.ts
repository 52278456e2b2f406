import {
  ALL_FORMATS,
  BufferSource,
  BufferTarget,
  EncodedAudioPacketSource,
  EncodedPacket,
  EncodedPacketSink,
  Input,
  Mp4OutputFormat,
  Output,
} from 'mediabunny';
import { expect, it } from 'vitest';
import { createAudioWriter } from './audioWriter';

const SILENCE = new Uint8Array([0xf8, 0xff, 0xfe]);
const decoderConfig = { codec: 'opus', numberOfChannels: 2, sampleRate: 48_000 };

it('keeps sound where it belongs for minutes after the microphone was off', async () => {
  const target = new BufferTarget();
  const output = new Output({ format: new Mp4OutputFormat({ fastStart: 'fragmented' }), target });
  const source = new EncodedAudioPacketSource('opus');
  output.addAudioTrack(source);
  await output.start();
  const add = createAudioWriter(source);
  // Off for half a minute, and again after a single piece of sound.
  const times = Array.from(
    { length: 6000 },
    (_, at) => at * 0.02 + (at > 9 ? 30 : 0) + (at > 10 ? 30 : 0),
  );
  for (const time of times)
    await add(new EncodedPacket(SILENCE, 'key', time, 0.02), { decoderConfig });
  await output.finalize();

  const film = new Input({
    formats: ALL_FORMATS,
    source: new BufferSource(target.buffer ?? SILENCE),
  });
  const sound = await film.getPrimaryAudioTrack();
  const found: number[] = [];
  if (sound)
    for await (const packet of new EncodedPacketSink(sound).packets()) found.push(packet.timestamp);
  expect(found).toHaveLength(times.length);
  expect(found.at(-1)).toBeCloseTo(times.at(-1) ?? 0);
});
