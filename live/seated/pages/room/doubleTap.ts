const DOUBLE_MS = 300;

/** Tells single from double taps: the first tap waits for a moment, so that a double tap opens nothing. */
export function createDoubleTapDetector() {
  let waiting: ReturnType<typeof setTimeout> | undefined;
  const forget = () => {
    clearTimeout(waiting);
    waiting = undefined;
  };
  return {
    tap(onSingle: () => void, onDouble?: () => void) {
      if (waiting !== undefined) {
        forget();
        onDouble?.();
        return;
      }
      waiting = setTimeout(() => {
        waiting = undefined;
        onSingle();
      }, DOUBLE_MS);
    },
    forget,
  };
}
