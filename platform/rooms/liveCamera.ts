import type { CameraOptions } from './rooms.types';

/** The same size for all, since phones may be turned during a live. */
export const LIVE_CAMERA: CameraOptions = {
  width: 1280,
  height: 720,
  framesPerSecond: 24,
  bitrate: 1_200_000,
  smaller: [],
};
