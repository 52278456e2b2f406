import type { Store } from '@/local/store/database';

/**
 * Numbers every change, and holds back what must be told until the change is safely stored.
 */
export function createJournal(store: Store) {
  let revision = store.get<{ value: number }>('SELECT value FROM im_clock')?.value ?? 1;
  let waiting: (() => void)[] | undefined;
  let pretended: number | undefined;

  return {
    revision: () => revision,
    /** Seconds. */
    now: () => pretended ?? Math.floor(Date.now() / 1000),
    /** Lets something have happened at an earlier time. Earlier things must come first. */
    at<T>(seconds: number, work: () => T): T {
      pretended = seconds;
      try {
        return work();
      } finally {
        pretended = undefined;
      }
    },
    next(): number {
      revision += 1;
      store.run('UPDATE im_clock SET value = ?', revision);
      return revision;
    },
    /** Runs a change as a whole; what it wants to tell goes out once it is stored. */
    change<T>(work: () => T): T {
      if (waiting) return work();
      const told: (() => void)[] = [];
      waiting = told;
      let result: T;
      try {
        result = store.transaction(work);
      } finally {
        waiting = undefined;
      }
      for (const tell of told) tell();
      return result;
    },
    afterwards(tell: () => void) {
      if (waiting) waiting.push(tell);
      else tell();
    },
  };
}
export type Journal = ReturnType<typeof createJournal>;
