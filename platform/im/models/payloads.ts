import type { Group } from './groups';

export interface TextPayload {
  text: string;
}

export interface FacePayload {
  index: number;
  data: string;
}

export interface ImageInfo {
  /** 1 the original, 2 a large form, 3 the thumbnail. */
  type: number;
  url: string;
  width: number;
  height: number;
  size?: number;
}

export interface ImagePayload {
  imageFormat?: string;
  imageInfoArray: ImageInfo[];
}

export interface AudioPayload {
  url: string;
  remoteAudioUrl?: string;
  second: number;
  size: number;
}

export interface VideoPayload {
  videoUrl: string;
  videoFormat?: string;
  videoSecond: number;
  videoSize: number;
  snapshotUrl: string;
  snapshotWidth: number;
  snapshotHeight: number;
}

export interface FilePayload {
  fileName: string;
  fileSize: number;
  fileUrl: string;
}

export interface LocationPayload {
  description: string;
  latitude: number;
  longitude: number;
}

export interface CustomPayload {
  data: string;
  description: string;
  extension: string;
}

export interface TipMember {
  userID: string;
  nick: string;
  avatar: string;
  nameCard: string;
  /** Seconds of a new mute; 0 when it was lifted. */
  muteTime?: number;
}

export interface GroupTipPayload {
  groupID: string;
  /** One of `GRP_TIP_…`. */
  operationType: number;
  operatorID: string;
  operatorInfo: TipMember;
  userIDList: string[];
  memberList: TipMember[];
  newGroupProfile?: Partial<
    Pick<Group, 'name' | 'avatar' | 'notification' | 'introduction' | 'ownerID'>
  >;
}

export interface GroupNoticePayload {
  /** 1 a request to join and 23 an invitation wait for an answer; the others only inform. */
  operationType: number;
  operatorID: string;
  groupProfile: Pick<Group, 'groupID' | 'name'>;
  handleMessage: string;
}
