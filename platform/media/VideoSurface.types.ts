import type { Ref } from 'react';

/** Seconds; the duration is 0 while it is unknown. */
export interface VideoProgress {
  position: number;
  duration: number;
  buffered: number;
}

export interface VideoHandle {
  seek(seconds: number): void;
  /** Opens the whole screen, with the player's own controls. */
  presentFullscreen(): void;
}

/** Shows a video, without controls of its own, as large as its parent and never cropped. */
export interface VideoSurfaceProps {
  ref?: Ref<VideoHandle>;
  uri: string;
  isPaused: boolean;
  isMuted?: boolean;
  /** A moving picture: silent, and again from the start for as long as it is seen. */
  isAnimation?: boolean;
  /** Four times a second, and as soon as the film is loaded. */
  onProgress?(progress: VideoProgress): void;
  onBuffering?(isBuffering: boolean): void;
  onEnd?(): void;
  /** The film can't be played from this address. */
  onError?(): void;
}
