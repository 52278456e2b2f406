/** Whether the device knows that it has no network. */
export const isOffline = (): boolean => !navigator.onLine;

/** Calls `listener` whenever the device's network has come or gone. Returns a function that stops it. */
export function onNetworkChange(listener: () => void): () => void {
  window.addEventListener('online', listener);
  window.addEventListener('offline', listener);
  return () => {
    window.removeEventListener('online', listener);
    window.removeEventListener('offline', listener);
  };
}
