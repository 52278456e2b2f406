import { createByteRateLimit } from '@/local/rooms/forwarding/byteRateLimit';
import type { CodecName } from '@/local/rooms/forwarding/sdp';
import { BLACK_PIECE, openBlackFilm } from './blackFilm';
import { openFilm, type Film } from './film';
import { createDepacketizer, type Frame } from './frames';

/** A camera or microphone track that somebody sends. */
export interface SentTrack {
  codec: CodecName;
  info: { width: number; height: number };
  askForKeyframe(): void;
}

/** A packet whose time is further off, as after a camera was off, is placed by the clock. */
const JUMP_S = 1;
/** A film can be opened only at whole pictures, which a browser sends when asked. */
const WHOLE_PICTURE_EVERY_S = 5;
/** A recording ends after this time; the live goes on. */
const LONGEST_S = 4 * 3600;
/** After so long without a picture, the sound is recorded with a black one. */
const BLACK_AFTER_S = 2;
/** Bytes in ten seconds: more than a camera and a microphone send. */
const MOST_SENT = 20_000_000;
/** Disk space is taken in steps of this size. */
const PIECE = 1024 * 1024;

interface Line {
  feed: (packet: Buffer) => Frame[];
  /** Added to the times of a track to get those of the film. */
  shift?: number;
  lastWhole: number;
}

export type Recording = ReturnType<typeof startRecording>;

/**
 * Records one person's camera and microphone without encoding them again. The film can be read after every second, so
 * that a stop of the service loses nothing that was written. `takeRoom` fails where the disk has no space for so many
 * more bytes.
 */
export function startRecording(path: string, takeRoom: (bytes: number) => void) {
  /** Weak, so that somebody who sends one new track after the other doesn't fill the memory. */
  const lines = new WeakMap<SentTrack, Line>();
  const startedAt = performance.now();
  const isFair = createByteRateLimit(MOST_SENT);
  let film: Film | undefined;
  /** The film is black; the first real picture begins another one. */
  let isBlack = false;
  /** Bytes that may still be written. */
  let room = 0;
  let written: Promise<unknown> = Promise.resolve();
  /** Nothing more is recorded: the film is long enough, or writing it has failed. */
  let isOver = false;

  const secondsSoFar = () => (performance.now() - startedAt) / 1000;
  const write = (step: () => Promise<unknown>) => {
    written = written.then(step).catch((error: unknown) => {
      if (!isOver) console.error('[live] recording', error);
      isOver = true;
    });
  };

  function place(line: Line, at: number): number {
    const now = secondsSoFar();
    if (line.shift === undefined || Math.abs(at + line.shift - now) > JUMP_S) line.shift = now - at;
    return at + line.shift;
  }

  function keep(track: SentTrack, line: Line, frame: Frame) {
    const { codec, info } = track;
    const time = place(line, frame.at);
    if (codec !== 'opus' && (!film || isBlack)) {
      // The first picture decides what the film is made of; sound before it is left out.
      if (!frame.isKey) return;
      if (film) write(film.end);
      film = openFilm(path, codec, info, time);
      isBlack = false;
      write(film.start);
    }
    if (!film) {
      if (time < BLACK_AFTER_S) return;
      film = openBlackFilm(path + BLACK_PIECE, time);
      isBlack = true;
      write(film.start);
    }
    const { addSound, addPicture } = film;
    write(async () => {
      for (room -= frame.data.length; room < 0; room += PIECE) takeRoom(PIECE);
      await (codec === 'opus' ? addSound(frame, time) : addPicture(frame, time));
    });
    if (frame.isKey) line.lastWhole = time;
    else if (time - line.lastWhole > WHOLE_PICTURE_EVERY_S) track.askForKeyframe();
  }

  return {
    take(track: SentTrack, packet: Buffer) {
      isOver ||= secondsSoFar() > LONGEST_S || !isFair(packet.length);
      if (isOver) return;
      let line = lines.get(track);
      if (!line) {
        const feed = createDepacketizer(track.codec, () => track.askForKeyframe());
        lines.set(track, (line = { feed, lastWhole: 0 }));
        track.askForKeyframe();
      }
      for (const frame of line.feed(packet)) keep(track, line, frame);
    },

    halt() {
      isOver = true;
    },
    /** Ends the film; resolves once all is written. */
    async end(): Promise<void> {
      if (film) write(film.end);
      await written;
    },
  };
}
