/** So many of a phone's newest changes; it asks again for those alone that its last line left open. */
const MOST_KEPT = 50;

/**
 * Makes each change once. A phone whose line broke before the answer asks again with the same key, and gets what
 * the first time has given.
 */
export function createMadeOnce() {
  const answers = new Map<string, Map<string, unknown>>();
  return <T>(user: string, key: string | undefined, make: () => T): T => {
    if (key === undefined) return make();
    const known = answers.get(user) ?? new Map<string, unknown>();
    if (known.has(key)) return known.get(key) as T;
    // What is refused has changed nothing, and may be tried anew.
    const answer = make();
    answers.set(user, known.set(key, answer));
    const [oldest = key] = known.keys();
    if (known.size > MOST_KEPT) known.delete(oldest);
    return answer;
  };
}
