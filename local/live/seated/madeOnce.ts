/** Keys kept for all users together: a phone repeats only calls that were open when its connection broke. */
const MOST_KEPT = 5000;

/**
 * Makes each change once, also if a phone whose connection broke before the answer asks again with the same key. The
 * repeated call gets null in place of the result.
 */
export function createMadeOnce() {
  const made = new Set<string>();
  return (user: string, key: string | undefined, make: () => unknown): unknown => {
    if (key === undefined) return make();
    const name = `${user} ${key}`;
    if (made.has(name)) return null;
    // A refusal throws here: it has changed nothing, and the same key may be tried again.
    const answer = make();
    made.add(name);
    const [oldest = name] = made;
    if (made.size > MOST_KEPT) made.delete(oldest);
    return answer;
  };
}
