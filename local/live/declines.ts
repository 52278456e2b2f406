/** How long somebody whom a host has declined can't ask the same host again. */
const AGAIN_AFTER_MS = 30_000;

export const DECLINED = [
  'The host has just declined. Ask again in a while.',
  '主播刚刚拒绝了你的申请，请稍后再试',
] as const;

/** Remembers who was declined a moment ago, and in which live. */
export function createDeclines() {
  /** Times of declines, the oldest first. */
  const known = new Map<string, number>();
  const keyOf = (place: string, person: string | number) => JSON.stringify([place, person]);
  const isOver = (at = -Infinity) => at < performance.now() - AGAIN_AFTER_MS;
  return {
    add(place: string, person: string | number) {
      for (const [eldest, at] of known) {
        if (!isOver(at)) break;
        known.delete(eldest);
      }
      const key = keyOf(place, person);
      known.delete(key);
      known.set(key, performance.now());
    },
    isFresh: (place: string, person: string | number) => !isOver(known.get(keyOf(place, person))),
  };
}
