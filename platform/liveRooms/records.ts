import * as z from 'zod/mini';
import { count, flag, id, maybeNumber, text } from '@/foundation/schemas/schemas';

const isAllowed = z.catch(z.boolean(), true);

/** 0 is off, 1 is on: so seats tell of a device. */
export const DeviceStatusCode = { OFF: 0, ON: 1 } as const;

const user = { userID: id, userName: text, nickname: text, avatarURL: text };
export const liveUser = z.object(user);
export type LiveUser = z.infer<typeof liveUser>;

/** The host of another room, which is linked with this one or could be. */
export const coHost = z.object({ ...user, liveID: id });
export type CoHost = z.infer<typeof coHost>;

const devices = { allowOpenMicrophone: isAllowed, allowOpenCamera: isAllowed };
/** A user on a seat or who asks for one; `role` 0 is the host. */
export const coGuest = z.object({ ...user, ...devices, role: maybeNumber });
export type CoGuest = z.infer<typeof coGuest>;

const seated = z.object({
  ...user,
  ...devices,
  microphoneStatus: count,
  cameraStatus: count,
  /** On while the user shares their screen in place of the camera. */
  screenStatus: count,
  /** The user's connection is lost, and being restored. */
  isAway: flag,
});

export const seatInfo = z.object({
  index: count,
  /** In units of the room's `canvas`. */
  region: z.object({ x: count, y: count, w: count, h: count }),
  isLocked: flag,
  /** Null for an empty seat. */
  userInfo: z.catch(z.nullable(seated), null),
});
export type SeatInfo = z.infer<typeof seatInfo>;
export type SeatUser = NonNullable<SeatInfo['userInfo']>;

export const liveInfo = z.object({
  liveID: id,
  liveName: text,
  coverURL: text,
  liveOwner: liveUser,
  totalViewerCount: count,
  /** In milliseconds. */
  createTime: count,
  isPublicVisible: flag,
  isSeatEnabled: flag,
  seatMode: text,
  seatLayoutTemplateID: count,
  keepOwnerOnSeat: flag,
});
export type LiveInfo = z.infer<typeof liveInfo>;

/** A line of a room's chat. */
export const barrage = z.object({
  messageID: id,
  sequence: count,
  sender: liveUser,
  textContent: text,
});
export type Barrage = z.infer<typeof barrage>;

export const liveGift = z.object({
  giftID: id,
  name: text,
  iconURL: text,
  /** The address of the gift's animation, if it has one. */
  resourceURL: text,
  coins: count,
});
export type LiveGift = z.infer<typeof liveGift>;

/** The numbers of a live that has ended. */
export const liveSummaryData = z.object({
  /** In milliseconds. */
  totalDuration: maybeNumber,
  totalViewers: count,
  totalMessageSent: count,
  totalGiftCoins: count,
  totalGiftUniqueSenders: count,
  totalLikesReceived: count,
});
