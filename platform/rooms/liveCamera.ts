import type { CameraOptions } from './rooms.types';

/** One size for everybody: phones are turned by those who hold them. */
export const LIVE_CAMERA: CameraOptions = {
  width: 1280,
  height: 720,
  framesPerSecond: 24,
  bitrate: 1_200_000,
  smaller: [],
};
