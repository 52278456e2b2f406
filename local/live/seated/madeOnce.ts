/** Of everybody's: a phone asks again for those alone that its last line left open. */
const MOST_KEPT = 5000;

/**
 * Makes each change once, also if a phone whose line broke before the answer asks again with the same key. For
 * changes that are answered by no more than that they are made.
 */
export function createMadeOnce() {
  const made = new Set<string>();
  return (user: string, key: string | undefined, make: () => unknown): unknown => {
    if (key === undefined) return make();
    const name = `${user} ${key}`;
    if (made.has(name)) return null;
    // What is refused has changed nothing, and may be tried anew.
    const answer = make();
    made.add(name);
    const [oldest = name] = made;
    if (made.size > MOST_KEPT) made.delete(oldest);
    return answer;
  };
}
