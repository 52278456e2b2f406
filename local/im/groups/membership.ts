import type { GroupRole } from '@/platform/im/constants';
import type { ServiceContext } from '@/local/im/serviceContext';

/** What a member is and may do in a group. */
export interface Standing {
  role: GroupRole;
  /** Seconds since the epoch. */
  muteUntil: number;
}

/** Who is in which group: every message to one asks for it. */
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
