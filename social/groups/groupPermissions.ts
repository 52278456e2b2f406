import { isGroupOwnerOrAdmin } from '@/chat/core/groupRoles';
import { TYPES } from '@/platform/im/constants';
import type { Group, GroupMember } from '@/platform/im/models/groups';

/** The settings of a group that the user may change. The service checks the same rules. */
export function myGroupPermissions({ type, inviteOption, selfInfo }: Group) {
  const isLeader = isGroupOwnerOrAdmin(selfInfo?.role);
  const isOwner = selfInfo?.role === TYPES.GRP_MBR_ROLE_OWNER;
  const isRoom = type === TYPES.GRP_AVCHATROOM;
  const isPrivate = type === TYPES.GRP_WORK;
  const isOpenToAll = type === TYPES.GRP_PUBLIC || type === TYPES.GRP_COMMUNITY;
  const takesInvitations = isPrivate || inviteOption !== TYPES.INVITE_OPTIONS_DISABLE_INVITE;
  return {
    isLeader,
    isOwner,
    canIUpdateBasicProfile: isLeader || isPrivate,
    canIUpdateJoinOptions: isLeader && isOpenToAll,
    canIUpdateInviteOptions: isLeader && !isRoom,
    canISetAdmin: isOwner && !isRoom && !isPrivate,
    canITransferOwner: isOwner && !isRoom,
    canInviteToGroup: !isRoom && (isLeader || takesInvitations),
  };
}

/** Other groups can be joined by invitation only. */
export const hasQrCode = ({ joinOption }: Group): boolean =>
  joinOption !== TYPES.JOIN_OPTIONS_DISABLE_APPLY;

/** Whether the user may mute and remove a member: admins manage members, the owner everybody. */
export function canManageMember(me: GroupMember | undefined, member: GroupMember): boolean {
  if (!me || member.userID === me.userID) return false;
  if (me.role === TYPES.GRP_MBR_ROLE_OWNER) return true;
  return me.role === TYPES.GRP_MBR_ROLE_ADMIN && !isGroupOwnerOrAdmin(member.role);
}
