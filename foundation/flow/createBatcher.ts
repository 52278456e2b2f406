/**
 * Batches items that arrive in quick succession: the first is passed on at once, those of the next
 * `pause` milliseconds together, so that a thousand messages render a list a few times only.
 */
export function createBatcher<T>(flush: (items: T[]) => void, pause: number) {
  let waiting: T[] = [];
  let timer: ReturnType<typeof setTimeout> | undefined;
  const release = () => {
    const items = waiting;
    waiting = [];
    timer = items.length > 0 ? setTimeout(release, pause) : undefined;
    if (items.length > 0) flush(items);
  };
  return {
    add(items: readonly T[]) {
      for (const item of items) waiting.push(item);
      if (!timer) release();
    },
    /** Drops the waiting items. */
    cancel() {
      clearTimeout(timer);
      timer = undefined;
      waiting = [];
    },
  };
}
