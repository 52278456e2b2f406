import { latestOnly } from '@/foundation/flow/latestOnly';
import { createStore } from '@/foundation/flow/store';

/** Whether the brand picture covers the app while it gets ready. */
export const splashCover = createStore(true);

// A later call replaces a dismissal that still waits.
const dismissals = latestOnly();

export function showSplashCover(): void {
  dismissals.cancel();
  splashCover.set(true);
}

export function dismissSplashCover(): void {
  dismissals.cancel();
  splashCover.set(false);
}

export function cancelScheduledSplashCoverDismiss(): void {
  dismissals.cancel();
}

/** Hidden windows get no frames, so a timer replaces them. */
const nextFrame = (callback: () => void) => {
  let isDone = false;
  const once = () => {
    if (isDone) return;
    isDone = true;
    callback();
  };
  requestAnimationFrame(once);
  setTimeout(once, 200);
};

/** Hides it once the screen beneath has been drawn. */
export function scheduleSplashCoverDismiss(): void {
  const isNewest = dismissals.begin();
  nextFrame(() => nextFrame(() => isNewest() && dismissSplashCover()));
}
