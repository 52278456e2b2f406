import { withTimeout } from '@/foundation/flow/withTimeout';

const PATIENCE_MS = 2000;

const nextFrame = (video: HTMLVideoElement) =>
  new Promise<void>((resolve) => {
    video.requestVideoFrameCallback(() => resolve());
  });

/** Covers `video` with its last frame until it shows a new one. */
function hold(video: HTMLVideoElement): () => Promise<void> {
  const still = document.createElement('canvas');
  Object.assign(still, { width: video.videoWidth, height: video.videoHeight });
  still.getContext('2d')?.drawImage(video, 0, 0);
  still.style.cssText = video.style.cssText;
  video.after(still);
  return async () => {
    // The first frame after a change may still be an empty one.
    const shown = nextFrame(video).then(() => nextFrame(video));
    await withTimeout(shown, PATIENCE_MS).catch(() => {});
    still.remove();
  };
}

/** A browser shows black between two sources of one video; this shows the last frame instead. */
export async function freezeFrame(
  elements: readonly HTMLMediaElement[],
  change: () => Promise<unknown>,
): Promise<void> {
  const releases = elements
    .filter((element) => element instanceof HTMLVideoElement)
    .filter(({ isConnected, videoWidth }) => isConnected && videoWidth > 0)
    .map(hold);
  try {
    await change();
  } finally {
    void Promise.all(releases.map((release) => release()));
  }
}
