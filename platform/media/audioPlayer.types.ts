export interface Playback {
  /** Seconds, like the duration; the duration is 0 while it is unknown. */
  position: number;
  duration: number;
  isFinished: boolean;
}

/** Plays one file at a time. */
export interface AudioPlayer {
  /** Plays from the beginning; ends what played before. Fails when the file can't be played. */
  play(uri: string): Promise<void>;
  stop(): void;
  /** Hears several times a second how far it is, and once that it has come to its end. */
  subscribe(listener: (playback: Playback) => void): () => void;
}

export interface AudioPlayerOptions {
  /** A short sound that the user hasn't asked for. */
  isNotice?: boolean;
}
