const IN_A_BURST = 3;
/** Hearts closer together than this would be dropped as too many. */
const APART_MS = 150;

/** Hearts that rise a few at a time. */
export function createHearts() {
  const listeners = new Set<() => void>();
  const rise = () => listeners.forEach((listener) => listener());
  return {
    burst() {
      for (let heart = 0; heart < IN_A_BURST; heart += 1) setTimeout(rise, heart * APART_MS);
    },
    onHeart(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
