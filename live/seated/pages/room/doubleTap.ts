const DOUBLE_MS = 300;

/** Tells one tap from two: the first waits for a moment, so that two of them open nothing. */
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
