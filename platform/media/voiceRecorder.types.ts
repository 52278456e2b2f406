import type { PickedFile } from './pickers.types';

export interface RecordingProgress {
  /** Milliseconds since the beginning. */
  position: number;
  /** Loudness in dB: 0 is the loudest, -160 silence. */
  level: number;
}

/** Records one voice message at a time. */
export interface VoiceRecorder {
  /** Fails without access to the microphone. */
  start(): Promise<void>;
  /** Gives the finished recording with its duration. */
  stop(): Promise<PickedFile>;
  /** Hears ten times a second how it goes. */
  subscribe(listener: (progress: RecordingProgress) => void): () => void;
}
