/*
 * Decides by role, option and time who may do what in a group, without reading or writing stored
 * data. Roles are compared through `RANK`, and callers pass in the roles, the options and the
 * present time in seconds.
 */
import type { GroupRole, GroupType, InviteOption, JoinOption } from '@/platform/im/constants';

export interface Standing {
  role: GroupRole;
  /** Seconds since the epoch. */
  muteUntil: number;
}

/**
 * Custom counts as an ordinary member; looking after the group begins at 2.
 */
const RANK: Record<GroupRole, number> = { Owner: 3, Admin: 2, Member: 1, Custom: 1 };

export const looksAfterGroup = (role: GroupRole | undefined) => !!role && RANK[role] >= 2;

/** Whether one member may remove, mute or recall another. */
export const outranks = (role: GroupRole, other: GroupRole) =>
  RANK[role] >= 2 && RANK[role] > RANK[other];

export const isMutedNow = ({ muteUntil }: Standing, now: number) => muteUntil > now;

export function defaultOptions(type: GroupType): {
  joinOption: JoinOption;
  inviteOption: InviteOption;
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

/** How somebody comes in by asking, or by a member's invitation. */
export function entrance(
  option: JoinOption | InviteOption,
  invitedBy: GroupRole | undefined,
): Entrance {
  // An owner or admin brings people in whatever the option says, even with "DisableApply".
  if (invitedBy && looksAfterGroup(invitedBy)) return 'open';
  if (option === 'FreeAccess') return 'open';
  return option === 'NeedPermission' ? 'ask' : 'closed';
}

export const RECALL_WINDOW_S = 300;

export function mayRecall(
  message: { sender: string; time: number },
  by: { user: string; role?: GroupRole },
  now: number,
): 'yes' | 'tooLate' | 'notAllowed' {
  // Checked first, so owners and admins are not bound by the time window.
  if (looksAfterGroup(by.role)) return 'yes';
  if (message.sender !== by.user) return 'notAllowed';
  // The limit is inclusive: 300 seconds after sending still passes, 301 is too late.
  return now - message.time <= RECALL_WINDOW_S ? 'yes' : 'tooLate';
}
