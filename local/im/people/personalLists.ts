import { createRateLimit } from '@/local/api/rateLimit';
import type { ServiceEvent } from '@/platform/im/protocol';
import type { ServiceContext } from '@/local/im/serviceContext';

export type PersonalList = 'profile' | 'friends' | 'applications' | 'blocked';
type Describe = (user: string) => ServiceEvent;

/**
 * The profile, friends, friend requests and blocked people of an account. Phones get a list in full whenever it
 * changes, or when they come back after a change.
 */
export function createPersonalLists({ store, journal, connections }: ServiceContext) {
  const describers = new Map<PersonalList, Describe>();
  // A friend who changes their name all day must not fill everybody's line.
  const mayTellAtOnce = createRateLimit(5, 1000);
  const describe = (user: string, list: PersonalList) => describers.get(list)?.(user);

  return {
    define: (list: PersonalList, describer: Describe) => void describers.set(list, describer),

    changed(user: string, list: PersonalList) {
      store.run(
        `INSERT INTO im_people (user, ${list}Rev) VALUES (?, ?)
         ON CONFLICT DO UPDATE SET ${list}Rev = excluded.${list}Rev`,
        user,
        journal.next(),
      );
      journal.afterwards(() => {
        if (!connections.isOnline(user)) return;
        const event = () => describe(user, list);
        if (mayTellAtOnce(user + list)) connections.tellInTurn(user, list, event);
        else connections.sendEventLater(user, list, event);
      });
    },

    changedSince(user: string, known: number): ServiceEvent[] {
      const revisions = store.get<Record<`${PersonalList}Rev`, number>>(
        'SELECT profileRev, friendsRev, applicationsRev, blockedRev FROM im_people WHERE user = ?',
        user,
      );
      return [...describers.keys()]
        .filter((list) => revisions && revisions[`${list}Rev`] > known)
        .flatMap((list) => describe(user, list) ?? []);
    },
  };
}
export type PersonalLists = ReturnType<typeof createPersonalLists>;
