import { latestOnly } from '@/foundation/flow/latestOnly';
import { createStore } from '@/foundation/flow/store';

/** Whether the brand picture hides what is still getting ready. */
export const splashCover = createStore(true);

// Every later call wins over a dismissal that still waits.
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

/** Frames do not come in a hidden window; there the clock stands in for them. */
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
