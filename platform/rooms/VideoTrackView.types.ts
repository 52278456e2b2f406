import type { VideoTrack } from './rooms.types';

/** Fills its parent, cropped where the shapes differ. */
export interface VideoTrackViewProps {
  picture: VideoTrack;
  /** Mirrors the picture, for the user's own front camera. */
  isMirrored?: boolean;
  /** Nothing is cropped, as at the edges of a screen there are words, too. */
  isWhole?: boolean;
  /** Lies over another picture. */
  isAbove?: boolean;
}
