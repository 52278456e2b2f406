/**
 * Waits until `read` returns a value, which is checked whenever `subscribe` reports a change;
 * undefined when that takes longer than `milliseconds`.
 */
export function waitUntil<T>(
  read: () => T | undefined,
  subscribe: (listener: () => void) => () => void,
  milliseconds = Infinity,
): Promise<T | undefined> {
  const found = read();
  if (found !== undefined || milliseconds <= 0) return Promise.resolve(found);
  return new Promise((resolve) => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const end = (value: T | undefined) => {
      stop();
      clearTimeout(timer);
      resolve(value);
    };
    const stop = subscribe(() => {
      const value = read();
      if (value !== undefined) end(value);
    });
    if (milliseconds < Infinity) timer = setTimeout(() => end(undefined), milliseconds);
  });
}
