/*
 * Keeps one row in im_blocked for each pair of an account and somebody it has blocked. Both writes
 * run inside journal.change and then mark the 'blocked' list, whose describer reads the table
 * again when an event is built. Callers get the list back as it stands after the write.
 */
import type { ServiceContext } from '@/local/im/serviceContext';
import type { PersonalLists } from './personalLists';
import type { Profiles } from './profiles';

export type Blocks = ReturnType<typeof createBlocks>;

/** The people whom each account has blocked. */
export function createBlocks(
  { store, journal }: ServiceContext,
  lists: PersonalLists,
  profiles: Profiles,
) {
  const blockedBy = (user: string) =>
    store
      .all<{ blocked: string }>('SELECT blocked FROM im_blocked WHERE user = ?', user)
      .map(({ blocked }) => blocked);
  lists.define('blocked', (user) => ({ type: 'blocked', userIDList: blockedBy(user) }));

  return {
    blockedBy,
    hasBlocked: (user: string, other: string) =>
      !!store.get('SELECT 1 AS found FROM im_blocked WHERE user = ? AND blocked = ?', user, other),

    block(user: string, others: readonly string[]): string[] {
      return journal.change(() => {
        for (const other of others) {
          // The result goes unused: the call is there for its check of the person. unblock has no
          // such lookup, so entries of people without a profile can still be removed.
          profiles.requireProfile(other);
          store.run('INSERT INTO im_blocked VALUES (?, ?) ON CONFLICT DO NOTHING', user, other);
        }
        lists.changed(user, 'blocked');
        return blockedBy(user);
      });
    },

    unblock(user: string, others: readonly string[]): string[] {
      return journal.change(() => {
        for (const other of others) {
          store.run('DELETE FROM im_blocked WHERE user = ? AND blocked = ?', user, other);
        }
        lists.changed(user, 'blocked');
        return blockedBy(user);
      });
    },
  };
}
