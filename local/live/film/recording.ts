import {
  EncodedAudioPacketSource,
  EncodedPacket,
  EncodedVideoPacketSource,
  FilePathTarget,
  Mp4OutputFormat,
  Output,
  WebMOutputFormat,
} from 'mediabunny';
import { createAssembler, type Codec, type Frame } from './frames';
import { soundLine } from './soundLine';

/** A camera or a microphone whose packets come by. */
export interface SentTrack {
  codec: Codec;
  info: { width: number; height: number };
  askForKeyframe(): void;
}

/** Films are made of what browsers and phones send here; anything else is left out. */
export const canBeFilmed = <Track extends { codec: string }>(
  track: Track,
): track is Track & { codec: Codec } => ['h264', 'vp8', 'opus'].includes(track.codec);

/** Without a packet for this long, as while a camera is off, the next one is placed by the clock. */
const JUMP_S = 1;
/** A film can be opened only at whole pictures, which a browser sends when asked. */
const WHOLE_PICTURE_EVERY_S = 5;
/** What one live may take of the disk; the film ends there, the live goes on. */
const LONGEST_S = 4 * 3600;
const LARGEST = 2 * 1024 * 1024 * 1024;

interface Line {
  feed: (packet: Buffer) => Frame[];
  /** What turns the sender's seconds into those of the film. */
  shift?: number;
  last: number;
  lastWhole: number;
}

interface Film {
  output: Output;
  video: EncodedVideoPacketSource;
  addSound: ReturnType<typeof soundLine>;
}

function openFilm(path: string, codec: Codec): Film {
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
  return { output, video, addSound: soundLine(sound) };
}

export type Recording = ReturnType<typeof startRecording>;

/**
 * Writes what one person sends into a film, as it comes and without encoding it again. The film can be
 * read after every second, so that a stop of the service loses nothing that was written.
 */
export function startRecording(path: string) {
  const lines = new Map<SentTrack, Line>();
  const startedAt = performance.now();
  let film: Film | undefined;
  let size = 0;
  let written: Promise<unknown> = Promise.resolve();
  /** Nothing more is written: it is long enough, or can't be. */
  let isOver = false;

  const write = (step: () => Promise<unknown>) => {
    written = written.then(step).catch((error: unknown) => {
      if (!isOver) console.error('[live] recording', error);
      isOver = true;
    });
  };

  function place(line: Line, at: number): number {
    const now = (performance.now() - startedAt) / 1000;
    if (line.shift === undefined || Math.abs(at + line.shift - now) > JUMP_S) line.shift = now - at;
    line.last = Math.max(at + line.shift, line.last + 0.001);
    return line.last;
  }

  function keep(track: SentTrack, line: Line, { data, isKey, at }: Frame) {
    const { codec, info } = track;
    const { width: codedWidth, height: codedHeight } = info;
    // The first picture decides what the film is made of; sound before it is left out.
    if (!film) {
      if (codec === 'opus' || !isKey) return;
      film = openFilm(path, codec);
      const { output } = film;
      write(() => output.start());
    }
    const { video, addSound } = film;
    const time = place(line, at);
    if (isKey) line.lastWhole = time;
    else if (time - line.lastWhole > WHOLE_PICTURE_EVERY_S) track.askForKeyframe();
    size += data.length;
    const packet = new EncodedPacket(data, isKey ? 'key' : 'delta', time, 0.02);
    if (codec === 'opus') {
      const decoderConfig = { codec, numberOfChannels: 2, sampleRate: 48_000 };
      return write(() => addSound(packet, { decoderConfig }));
    }
    const decoderConfig = {
      codec: codec === 'h264' ? 'avc1.42e01f' : codec,
      codedWidth,
      codedHeight,
    };
    return write(() => video.add(packet, { decoderConfig }));
  }

  return {
    take(track: SentTrack, packet: Buffer) {
      const isFull = size > LARGEST || performance.now() - startedAt > LONGEST_S * 1000;
      if (isFull || isOver) return;
      let line = lines.get(track);
      if (!line) {
        const feed = createAssembler(track.codec, () => track.askForKeyframe());
        lines.set(track, (line = { feed, last: -1, lastWhole: 0 }));
        track.askForKeyframe();
      }
      for (const frame of line.feed(packet)) keep(track, line, frame);
    },

    halt() {
      isOver = true;
    },
    /** Once all is written. */
    async end(): Promise<void> {
      const { output } = film ?? {};
      if (output) write(() => output.finalize());
      await written;
    },
  };
}
