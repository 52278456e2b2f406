import { delay } from './withTimeout';

/**
 * Combines single lookups into one request: `ask` gets the keys of `milliseconds`, at most `most` of them.
 * A key without an answer returns undefined.
 */
export function batchLookups<T>(
  ask: (keys: string[]) => Promise<ReadonlyMap<string, T>>,
  { milliseconds, most }: { milliseconds: number; most: number },
): (key: string) => Promise<T | undefined> {
  let open: { keys: Set<string>; answer: Promise<ReadonlyMap<string, T>> } | undefined;
  const begin = () => {
    const keys = new Set<string>();
    const answer = delay(milliseconds).then(() => {
      if (open?.keys === keys) open = undefined;
      return ask([...keys]);
    });
    return { keys, answer };
  };
  return async (key) => {
    if (!open || open.keys.size >= most) open = begin();
    open.keys.add(key);
    return (await open.answer).get(key);
  };
}
