/** Runs at the first call; every later one gets the same outcome. */
export function once<T>(work: () => T): () => T {
  let outcome: { value: T } | undefined;
  return () => (outcome ??= { value: work() }).value;
}
