import type { Picture } from './rooms.types';

/** Fills its parent, cropped where the shapes differ. */
export interface PictureViewProps {
  picture: Picture;
  /** As in a mirror: for one's own front camera. */
  isMirrored?: boolean;
  /** Lies over another picture. */
  isAbove?: boolean;
}
