import { getGroupSettings } from '@/foundation/api/groups';
import { TYPES } from '@/platform/im/constants';
import { TUIChatEngine } from '@/platform/im/engine';
import type { GroupMember } from '@/platform/im/models';

export const isGroupOwnerOrAdmin = (role?: string): boolean =>
  role === TYPES.GRP_MBR_ROLE_OWNER || role === TYPES.GRP_MBR_ROLE_ADMIN;

/** Whom I may mute and remove: admins look after members, the owner after everybody else. */
export function canManage(me: GroupMember | undefined, member: GroupMember): boolean {
  if (!me || member.userID === me.userID) return false;
  if (me.role === TYPES.GRP_MBR_ROLE_OWNER) return true;
  return me.role === TYPES.GRP_MBR_ROLE_ADMIN && !isGroupOwnerOrAdmin(member.role);
}

/** Whether the group lets its members write to each other; those who lead it always may. */
export async function canMemberContactInGroup(
  accessToken: string,
  groupID: string,
  roles: readonly (string | undefined)[],
): Promise<boolean> {
  if (roles.some(isGroupOwnerOrAdmin)) return true;
  return (await getGroupSettings(accessToken, groupID)).allowMemberContact;
}

export const myUserID = (): string => TUIChatEngine.getMyUserID();
