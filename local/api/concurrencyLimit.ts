import { createTurnOrder } from './turnOrder';

/** Lets only so many of these run at once; the others wait in line, where callers take turns. */
export function createConcurrencyLimit(most: number) {
  const waiting = createTurnOrder<() => void>();
  let running = 0;
  return async <T>(work: () => Promise<T>, caller = ''): Promise<T> => {
    if (running < most) running += 1;
    else await new Promise<void>((begin) => waiting.add([caller], begin));
    try {
      return await work();
    } finally {
      const next = waiting.next();
      if (next) next();
      else running -= 1;
    }
  };
}
