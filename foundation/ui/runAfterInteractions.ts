/** Runs `callback` once the screen is idle; at once where the platform can't tell. */
export function runAfterInteractions(callback: () => void): { cancel(): void } {
  if (typeof requestIdleCallback !== 'function') {
    callback();
    return { cancel() {} };
  }
  let cancelled = false;
  const handle = requestIdleCallback(() => {
    if (!cancelled) callback();
  });
  return {
    cancel() {
      cancelled = true;
      cancelIdleCallback(handle);
    },
  };
}
