import type { Store } from '@/local/store/database';

/** Answers kept for each user: a phone repeats only calls that were open when its connection broke. */
const MOST_KEPT = 50;

/**
 * Makes each change once. A phone whose line broke before the answer asks again with the same key, and gets what
 * the first time has given, also from a service that was started anew meanwhile: the two are stored together.
 */
export const createIdempotentRunner =
  (store: Store) =>
  <T>(user: string, idempotencyKey: string | undefined, make: () => T): T => {
    if (idempotencyKey === undefined) return make();
    return store.transaction(() => {
      const known = store.get<{ answer: string }>(
        'SELECT answer FROM im_made WHERE user = ? AND key = ?',
        user,
        idempotencyKey,
      );
      if (known) return JSON.parse(known.answer) as T;
      // A refusal throws here: it has changed nothing, and the same key may be tried again.
      const answer = make();
      store.run(
        'INSERT INTO im_made (user, key, answer) VALUES (?, ?, ?)',
        user,
        idempotencyKey,
        JSON.stringify(answer),
      );
      store.run(
        `DELETE FROM im_made WHERE id =
           (SELECT id FROM im_made WHERE user = ? ORDER BY id DESC LIMIT 1 OFFSET ?)`,
        user,
        MOST_KEPT,
      );
      return answer;
    });
  };
