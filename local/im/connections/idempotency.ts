import type { Store } from '@/local/store/database';

/** So many of a phone's newest changes; it asks again for those alone that its last line left open. */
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
      // What is refused has changed nothing, and may be tried anew.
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
