/** Lets the same thing happen only so often within a time; the answer tells whether it may. */
export function createRateLimit(most: number, spanMs: number) {
  /** The recent times of each key, the least recently used first. */
  const known = new Map<string, number[]>();
  return (key: string): boolean => {
    // The clock of the day may be set back.
    const now = performance.now();
    const isOver = (time: number) => time <= now - spanMs;
    // Only what is over makes room: a crowd of invented keys must not let anybody begin again.
    for (const [eldest, times] of known) {
      if (!isOver(times.at(-1) ?? 0)) break;
      known.delete(eldest);
    }
    const recent = (known.get(key) ?? []).filter((time) => !isOver(time));
    if (recent.length >= most) return false;
    known.delete(key);
    known.set(key, [...recent, now]);
    return true;
  };
}
