const SLICE_MS = 2;

/** Does things in their order, a few at a time: a crowd of them holds up nobody else. */
export function createWorkQueue(): (work: () => void) => void {
  const waiting: (() => void)[] = [];
  const go = () => {
    const ends = performance.now() + SLICE_MS;
    do {
      waiting[0]?.();
      waiting.shift();
    } while (waiting.length > 0 && performance.now() < ends);
    if (waiting.length > 0) setImmediate(go);
  };
  return (work) => {
    if (waiting.push(work) === 1) setImmediate(go);
  };
}
