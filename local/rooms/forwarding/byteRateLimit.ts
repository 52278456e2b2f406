/** Bytes added to each message, since small ones take work, too. */
const EACH = 1000;

/** Counts the bytes that somebody sends: false for what is more at a time than a call or a live needs. */
export function createByteRateLimit(most: number, spanMs = 10_000) {
  let since = -Infinity;
  let sum = 0;
  return (size: number, copies = 1): boolean => {
    const now = performance.now();
    if (now - since > spanMs) [since, sum] = [now, 0];
    sum += (size + EACH) * copies;
    return sum <= most;
  };
}
