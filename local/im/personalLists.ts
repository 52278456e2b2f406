/*
 * Keeps a revision number for each personal list of a user in im_people, and a describer for each
 * list that other code has defined. A change stores the next number and arranges for the user's
 * lines to be told; a returning phone gets the lists whose number is above the one it knows.
 */
import type { ServiceEvent } from '@/platform/im/protocol';
import type { Ground } from './ground';

export type PersonalList = 'profile' | 'friends' | 'applications' | 'blocked';
type Describe = (user: string) => ServiceEvent;

/**
 * What a phone holds as a whole: told anew whenever it changes, and to a phone that was away as soon as
 * it comes back.
 */
export function createPersonalLists({ store, journal, lines }: Ground) {
  const describers = new Map<PersonalList, Describe>();
  const describe = (user: string, list: PersonalList) => describers.get(list)?.(user);

  return {
    define: (list: PersonalList, describer: Describe) => void describers.set(list, describer),

    changed(user: string, list: PersonalList) {
      // The list name becomes part of a column name, which cannot be a bound value; the
      // PersonalList type limits it to the four existing columns.
      store.run(
        `INSERT INTO im_people (user, ${list}Rev) VALUES (?, ?)
         ON CONFLICT DO UPDATE SET ${list}Rev = excluded.${list}Rev`,
        user,
        journal.next(),
      );
      journal.afterwards(() => lines.tell(user, () => describe(user, list)));
    },

    changedSince(user: string, known: number): ServiceEvent[] {
      const revisions = store.get<Record<`${PersonalList}Rev`, number>>(
        'SELECT profileRev, friendsRev, applicationsRev, blockedRev FROM im_people WHERE user = ?',
        user,
      );
      // With known = 5, a profileRev of 7 is sent and a friendsRev of 5 is not. Without a row,
      // nothing is.
      return [...describers.keys()]
        .filter((list) => revisions && revisions[`${list}Rev`] > known)
        .flatMap((list) => describe(user, list) ?? []);
    },
  };
}
export type PersonalLists = ReturnType<typeof createPersonalLists>;
