const MOST_KNOWN = 10_000;

/** Lets the same thing happen only so often within a time; the answer tells whether it may. */
export function createBrake(most: number, spanMs: number) {
  const known = new Map<string, number[]>();
  return (key: string): boolean => {
    // The clock of the day may be set back.
    const now = performance.now();
    const recent = (known.get(key) ?? []).filter((time) => time > now - spanMs);
    if (recent.length >= most) return false;
    // In the order of their last time: the eldest makes room.
    known.delete(key);
    known.set(key, [...recent, now]);
    const [eldest = ''] = known.size > MOST_KNOWN ? known.keys() : [];
    known.delete(eldest);
    return true;
  };
}
