/** The longest wait for a screen that is never idle, as its animations don't end. */
const LONGEST_MS = 300;

/** Runs `callback` once the screen is idle; at once where the platform can't tell. */
export function runAfterInteractions(callback: () => void): { cancel(): void } {
  if (typeof requestIdleCallback !== 'function') {
    callback();
    return { cancel() {} };
  }
  let cancelled = false;
  const run = () => {
    if (!cancelled) callback();
  };
  const handle = requestIdleCallback(run, { timeout: LONGEST_MS });
  return {
    cancel() {
      cancelled = true;
      cancelIdleCallback(handle);
    },
  };
}
