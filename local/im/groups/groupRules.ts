import {
  TYPES,
  type GroupRole,
  type GroupType,
  type GroupInviteOption,
  type GroupJoinOption,
} from '@/platform/im/constants';

const RANK: Record<GroupRole, number> = { Owner: 3, Admin: 2, Member: 1, Custom: 1 };

export const looksAfterGroup = (role: GroupRole | undefined) => !!role && RANK[role] >= 2;

/** Whether one member may remove, mute or rename another. */
export const outranks = (role: GroupRole, other: GroupRole) =>
  RANK[role] >= 2 && RANK[role] > RANK[other];

export type GroupAspect = 'profile' | 'joinOption' | 'inviteOption' | 'admins' | 'owner';

/** Whether a role may change this part of a group. In private groups every member may edit the profile. */
export function mayChange(aspect: GroupAspect, type: GroupType, role: GroupRole): boolean {
  const isRoom = type === TYPES.GRP_AVCHATROOM;
  switch (aspect) {
    case 'profile':
      return looksAfterGroup(role) || type === TYPES.GRP_WORK;
    case 'joinOption':
      return looksAfterGroup(role) && (type === TYPES.GRP_PUBLIC || type === TYPES.GRP_COMMUNITY);
    case 'inviteOption':
      return looksAfterGroup(role) && !isRoom;
    case 'admins':
      return role === 'Owner' && !isRoom && type !== TYPES.GRP_WORK;
    case 'owner':
      return role === 'Owner' && !isRoom;
  }
}

export function defaultOptions(type: GroupType): {
  joinOption: GroupJoinOption;
  inviteOption: GroupInviteOption;
} {
  switch (type) {
    case 'Private':
      return { joinOption: 'DisableApply', inviteOption: 'FreeAccess' };
    case 'Public':
      return { joinOption: 'NeedPermission', inviteOption: 'FreeAccess' };
    default:
      return { joinOption: 'FreeAccess', inviteOption: 'FreeAccess' };
  }
}

export type Entrance = 'open' | 'ask' | 'closed';

/** Whether people join a group at once, must be let in, or can't join. */
export function entrance(option: GroupJoinOption): Entrance {
  if (option === 'FreeAccess') return 'open';
  return option === 'NeedPermission' ? 'ask' : 'closed';
}

/** Whether people invited by a member join at once, must be let in, or can't be invited. */
export function invitation(type: GroupType, option: GroupInviteOption, by: GroupRole): Entrance {
  if (type === TYPES.GRP_AVCHATROOM) return 'closed';
  if (looksAfterGroup(by) || type === TYPES.GRP_WORK || option === 'FreeAccess') return 'open';
  return option === 'NeedPermission' ? 'ask' : 'closed';
}

const RECALL_WINDOW_S = 300;

export function mayRecall(
  message: { sender: string; time: number; type: string },
  by: { user: string; role?: GroupRole },
  now: number,
): 'yes' | 'tooLate' | 'notAllowed' {
  // Group tips, which report events, stay.
  if (message.type === TYPES.MSG_GRP_TIP) return 'notAllowed';
  if (looksAfterGroup(by.role)) return 'yes';
  if (message.sender !== by.user) return 'notAllowed';
  // A message written while the clock was ahead has a time in the future, hence `abs`.
  return Math.abs(now - message.time) <= RECALL_WINDOW_S ? 'yes' : 'tooLate';
}
