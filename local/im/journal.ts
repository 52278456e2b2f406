import type { Store } from '@/local/store/database';

type Tell = () => void;

/**
 * Gives every change its revision number, and holds events back until the change is safely stored. `tellAll` gets all
 * notifications of a change at once.
 */
export function createJournal(store: Store, tellAll: (news: readonly Tell[]) => void) {
  const stored = () => store.get<{ value: number }>('SELECT value FROM im_clock')?.value ?? 1;
  let revision = stored();
  let waiting: Tell[] | undefined;
  let pretended: number | undefined;
  // A phone must never be told a number that the store has forgotten.
  store.onRollback(() => {
    revision = stored();
  });

  return {
    revision: () => revision,
    /** Seconds. */
    now: () => pretended ?? Math.floor(Date.now() / 1000),
    /** Runs `work` with the clock at an earlier time, for seeds. Earlier things must come first. */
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
    /** Runs a change in a transaction; its notifications go out once it is stored. */
    change<T>(work: () => T): T {
      if (waiting) return work();
      const news: Tell[] = [];
      let result: T;
      waiting = news;
      try {
        result = store.transaction(work);
      } finally {
        waiting = undefined;
      }
      if (news.length > 0) store.afterCommit(() => tellAll(news));
      return result;
    },
    afterwards(tell: Tell) {
      if (waiting) waiting.push(tell);
      else store.afterCommit(() => tellAll([tell]));
    },
  };
}
export type Journal = ReturnType<typeof createJournal>;
