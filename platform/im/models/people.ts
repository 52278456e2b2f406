import type { AllowType, FriendApplicationType, FriendRelation } from '@/platform/im/constants';

export interface ProfileCustomField {
  key: string;
  value: string;
}

/** A person as everybody may see them. */
export interface UserProfile {
  userID: string;
  nick: string;
  avatar: string;
  selfSignature: string;
  /** Who may add this person as a friend without being asked. */
  allowType: AllowType;
  profileCustomField: ProfileCustomField[];
}

export interface FriendRecord {
  userID: string;
  /** The name that I gave this friend; empty when I gave none. */
  remark: string;
  profile: UserProfile;
}

export interface FriendApplication {
  userID: string;
  nick: string;
  avatar: string;
  type: FriendApplicationType;
  wording: string;
  /** Seconds. */
  time: number;
}

export interface FriendCheck {
  userID: string;
  relation: FriendRelation;
}
