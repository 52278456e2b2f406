import {
  EncodedAudioPacketSource,
  EncodedPacket,
  EncodedVideoPacketSource,
  FilePathTarget,
  Mp4OutputFormat,
  Output,
  WebMOutputFormat,
} from 'mediabunny';
import type { CodecName } from '@/local/rooms/forwarding/sdp';
import type { Frame } from './frames';
import { createAudioWriter } from './audioWriter';

/** The least distance between two pieces of one kind, in seconds. */
const STEP_S = 0.001;
/**
 * After so long without sound or picture, silence or the last whole picture stands for it: the writer waits for both,
 * and would keep everything in memory.
 */
const SILENT_AFTER_S = 2;
const STILL_AFTER_S = 10;
/** A packet of silence in Opus: three empty frames. */
const SILENCE = Uint8Array.of(0xfb, 3, 0xff, 0xfe, 0xff, 0xfe, 0xff, 0xfe);
const SILENCE_S = 0.06;
const SOUND = { codec: 'opus', numberOfChannels: 2, sampleRate: 48_000 };

export type Film = ReturnType<typeof openFilm>;

/** A film that can be read while it is written; it begins with a whole picture at `start`. Times are in seconds. */
export function openFilm(
  path: string,
  codec: Exclude<CodecName, 'opus'>,
  size: { width: number; height: number },
  start: number,
) {
  const isMp4 = codec === 'h264';
  const video = new EncodedVideoPacketSource(isMp4 ? 'avc' : 'vp8');
  const sound = new EncodedAudioPacketSource('opus');
  const output = new Output({
    format: isMp4
      ? new Mp4OutputFormat({ fastStart: 'fragmented' })
      : new WebMOutputFormat({ appendOnly: true }),
    target: new FilePathTarget(path, { chunked: false }),
  });
  output.addVideoTrack(video);
  output.addAudioTrack(sound);
  const addSound = createAudioWriter(sound);
  const decoderConfig = {
    codec: isMp4 ? 'avc1.42e01f' : codec,
    codedWidth: size.width,
    codedHeight: size.height,
  };
  let seen = start - STEP_S;
  let heard = start - STEP_S;
  let whole: Uint8Array | undefined;
  /** An old picture was repeated; the next ones don't build on it, and are left out until a whole one comes. */
  let isStill = false;

  function show(data: Uint8Array, type: 'key' | 'delta', time: number) {
    seen = Math.max(time, seen + STEP_S);
    return video.add(new EncodedPacket(data, type, seen, 0.02), { decoderConfig });
  }
  function play(data: Uint8Array, time: number, length: number) {
    heard = Math.max(time, heard + STEP_S);
    return addSound(new EncodedPacket(data, 'key', heard, length), { decoderConfig: SOUND });
  }

  return {
    start: () => output.start(),
    async addPicture({ data, isKey }: Frame, time: number): Promise<void> {
      if (isStill && !isKey) return;
      isStill = false;
      if (isKey) whole = data;
      // Fills only the last seconds with silence: to fill a gap of hours would hold up everybody.
      heard = Math.max(heard, time - STILL_AFTER_S);
      while (heard < time - SILENT_AFTER_S) await play(SILENCE, heard + SILENCE_S, SILENCE_S);
      await show(data, isKey ? 'key' : 'delta', time);
    },
    async addSound({ data }: Frame, time: number): Promise<void> {
      if (whole && seen < time - STILL_AFTER_S) {
        isStill = true;
        await show(whole, 'key', time - SILENT_AFTER_S);
      }
      await play(data, time, 0.02);
    },
    end: () => output.finalize(),
  };
}
