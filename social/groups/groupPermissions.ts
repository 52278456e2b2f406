import { getIMChat } from '@/chat/session/imSession';
import { checkC2CSendFriendship } from '@/chat/sending/sendChecks';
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

interface ContactRequest {
  accessToken: string;
  groupID: string;
  userID: string;
  /** Mine and the member's. */
  roles: readonly (string | undefined)[];
}

/** Whether the group lets its members write to each other; those who lead it and friends always may. */
export async function canMemberContactInGroup(request: ContactRequest): Promise<boolean> {
  const { accessToken, groupID, userID, roles } = request;
  if (roles.some(isGroupOwnerOrAdmin)) return true;
  if ((await getGroupSettings(accessToken, groupID)).allowMemberContact) return true;
  return (await checkC2CSendFriendship(getIMChat(), userID)) === 'friend';
}

export const myUserID = (): string => TUIChatEngine.getMyUserID();
