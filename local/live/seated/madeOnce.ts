/** Keys kept for each user: a phone repeats only calls that were open when its connection broke. */
const MOST_KEPT = 50;
/** Users with kept keys; beyond it, those who did something longest ago are forgotten. */
const MOST_USERS = 5000;

/**
 * Makes each change once, also if a phone whose connection broke before the answer asks again with the same key. The
 * repeated call gets null in place of the result.
 */
export function createMadeOnce() {
  const made = new Map<string, Set<string>>();
  return (user: string, key: string | undefined, make: () => unknown): unknown => {
    if (key === undefined) return make();
    // A set of its own: with one for all, a busy crowd would push out what somebody else is about to repeat.
    const keys = made.get(user) ?? new Set<string>();
    if (keys.has(key)) return null;
    // A refusal throws here: it has changed nothing, and the same key may be tried again.
    const answer = make();
    keys.add(key);
    dropEldest(keys, MOST_KEPT);
    made.delete(user);
    made.set(user, keys);
    dropEldest(made, MOST_USERS);
    return answer;
  };
}

function dropEldest(kept: Set<string> | Map<string, unknown>, most: number): void {
  const [eldest = ''] = kept.keys();
  if (kept.size > most) kept.delete(eldest);
}
