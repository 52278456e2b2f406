const SPAN_MS = 10_000;

/** Lets each person do something only so often in ten seconds. */
export function createRateLimit(most: number) {
  const times = new Map<string, number[]>();
  return (person: string): boolean => {
    // The clock of the day may be set back.
    const now = performance.now();
    const recent = (times.get(person) ?? []).filter((time) => time > now - SPAN_MS);
    const isCalm = recent.length < most;
    times.set(person, isCalm ? [...recent, now] : recent);
    return isCalm;
  };
}
