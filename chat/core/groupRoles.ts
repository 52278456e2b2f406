import { TYPES, type GroupRole } from '@/platform/im/constants';

export const isGroupOwnerOrAdmin = (role?: GroupRole): boolean =>
  role === TYPES.GRP_MBR_ROLE_OWNER || role === TYPES.GRP_MBR_ROLE_ADMIN;
