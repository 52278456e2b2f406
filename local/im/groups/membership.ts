import type { GroupRole } from '@/platform/im/constants';
import type { ServiceContext } from '@/local/im/serviceContext';

/** A member's role and mute. */
export interface Standing {
  role: GroupRole;
  /** Seconds since the epoch. */
  muteUntil: number;
}

/** The members of groups, cached because every message to a group needs them. */
export function createMembership({ store }: ServiceContext) {
  const known = new Map<string, readonly string[]>();
  store.onRollback(() => known.clear());
  return {
    memberIDs(groupID: string): readonly string[] {
      const cached = known.get(groupID);
      if (cached) return cached;
      const members = store
        .all<{ user: string }>(
          'SELECT user FROM im_members WHERE groupID = ? ORDER BY place',
          groupID,
        )
        .map(({ user }) => user);
      known.set(groupID, members);
      return members;
    },
    changed: (groupID: string) => void known.delete(groupID),
    standing: (groupID: string, user: string) =>
      store.get<Standing>(
        'SELECT role, muteUntil FROM im_members WHERE groupID = ? AND user = ?',
        groupID,
        user,
      ),
    nameCardOf: (groupID: string, user: string) =>
      store.get<{ nameCard: string }>(
        'SELECT nameCard FROM im_members WHERE groupID = ? AND user = ?',
        groupID,
        user,
      )?.nameCard ?? '',
  };
}
export type Membership = ReturnType<typeof createMembership>;
