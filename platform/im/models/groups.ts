import type {
  GroupRole,
  GroupType,
  GroupInviteOption,
  GroupJoinOption,
} from '@/platform/im/constants';

export interface GroupMember {
  userID: string;
  nick: string;
  avatar: string;
  nameCard: string;
  role: GroupRole;
  /** Seconds since the epoch until which the member may not write; 0 when not muted. */
  muteUntil: number;
  /** Seconds. */
  joinTime: number;
}

export interface Group {
  groupID: string;
  name: string;
  avatar: string;
  type: GroupType;
  introduction: string;
  notification: string;
  ownerID: string;
  memberCount: number;
  joinOption: GroupJoinOption;
  inviteOption: GroupInviteOption;
  /** Seconds. */
  createTime: number;
  /** My own entry; missing in a group that I am not a member of. */
  selfInfo?: GroupMember;
}

export interface GroupApplication {
  groupID: string;
  groupName: string;
  /** The person who wants to join, or the member who invites somebody. */
  applicant: string;
  applicantNick: string;
  /** The person who would join. */
  userID: string;
  nick: string;
  avatar: string;
  /** The person it concerns when a member invited somebody; else empty. */
  toUser: string;
  /** 2 for a member's invitation, anything else for a request to join. */
  applicationType: number;
  note: string;
  messageKey: string;
  /** Seconds. */
  addTime: number;
  /** 0 while it waits. */
  handleStatus: number;
}
