import * as z from 'zod/mini';
import { count, flag, id, listOf, readAs, text } from '@/foundation/schemas/schemas';
import {
  AUDIO_CHANGERS,
  AUDIO_REVERBS,
  AUDIO_ROUTES,
  CoHostStatus,
  DeviceErrorEnum,
  DEVICE_STATUSES,
  MirrorType,
  VIDEO_QUALITIES,
  type AudioChangerType,
  type AudioReverbType,
} from './codes';
import {
  codeField,
  flagField,
  listField,
  numberField,
  numberMapField,
  ownField,
  parseIfJson,
  recordField,
  textField,
  type Field,
} from './fields';
import { createLiveStore } from './liveStore';
import {
  barrage,
  coGuest,
  coHost,
  liveGift,
  liveInfo,
  liveSummaryData,
  liveUser,
  seatInfo,
  type LiveUser,
} from './records';

const coHostStatus: Field<number> = {
  initial: CoHostStatus.DISCONNECTED,
  read: (value) => (value === 0 ? CoHostStatus.CONNECTED : CoHostStatus.DISCONNECTED),
};
/** The signed-in user. */
const ownUser: Field<LiveUser | null> = {
  initial: null,
  read: (value) => readAs(liveUser, parseIfJson(value)),
};

export const loginStore = createLiveStore({
  loginUserInfo: ownUser,
  /** "UNLOGIN" or "LOGINED". */
  loginStatus: textField('UNLOGIN'),
});

export const liveListStore = createLiveStore({
  liveList: listField(liveInfo),
  /** Where the next page begins; empty after the last one. */
  liveListCursor: textField(),
  /** The room that the user is in, as its host or as a viewer. */
  currentLive: recordField(liveInfo),
});

/** The phone's own; a field is undefined until the device has told of it. */
export const deviceStore = createLiveStore({
  microphoneStatus: codeField(DEVICE_STATUSES, undefined),
  microphoneLastError: codeField(DeviceErrorEnum, undefined),
  cameraStatus: codeField(DEVICE_STATUSES, undefined),
  cameraLastError: codeField(DeviceErrorEnum, undefined),
  isFrontCamera: flagField(undefined),
  /** Of the device alone: what a host forbids stands with the user's seat. */
  hasPublishAudioPermission: ownField(true),
  /** Both from 0 to 100: how much the others hear of us, and we of them. */
  captureVolume: numberField(100),
  outputVolume: numberField(100),
  currentAudioRoute: codeField(AUDIO_ROUTES, 'SPEAKERPHONE'),
  localVideoQuality: codeField(VIDEO_QUALITIES, 'VIDEOQUALITY_720P'),
  /** On while the others see our screen in place of the camera. */
  screenStatus: codeField(DEVICE_STATUSES, 'OFF'),
  localMirrorType: numberField(MirrorType.AUTO),
  /** The connection to the room is lost, and is being restored. */
  isReturning: flagField(false),
  /** `delay` in milliseconds, the losses as parts of 1. */
  networkInfo: recordField(z.object({ delay: count, downLoss: count, upLoss: count })),
});

/** The camera's beauty effects, for all rooms; each from 0, which is off, to 9. */
export const baseBeautyStore = createLiveStore({
  smoothLevel: numberField(),
  whitenessLevel: numberField(),
  ruddyLevel: numberField(),
  /** The positions of a screen's sliders, which may be finer than the levels. */
  realUiValues: ownField({ whiteness: 0, smooth: 0, ruddy: 0 }),
});

/** The host's voice effects, and whether they hear themselves in their headset. */
export const audioEffectStore = createLiveStore({
  isEarMonitorOpened: flagField(false),
  /** From 0 to 100. */
  earMonitorVolume: numberField(100),
  audioChangerType: codeField<AudioChangerType, AudioChangerType>(AUDIO_CHANGERS, 'NONE'),
  audioReverbType: codeField<AudioReverbType, AudioReverbType>(AUDIO_REVERBS, 'NONE'),
});

export const liveAudienceStore = createLiveStore({
  /** `tag` is a short label beside the name. */
  audienceList: listField(z.extend(liveUser, { isAdministrator: flag, tag: text })),
  audienceCount: numberField(),
});

export const liveSeatStore = createLiveStore({
  seatList: listField(seatInfo),
  /** The size of the picture in which every seat has its region. */
  canvas: recordField(z.object({ w: z.number(), h: z.number() })),
  /** The volume of each speaker from 0 to 100, by user id; without silent ones. */
  speakingUsers: numberMapField(),
});

export const coGuestStore = createLiveStore({
  /** Everybody on a seat, the host included. */
  connected: listField(coGuest),
  /** Users who ask for a seat; only the host gets them. */
  applicants: listField(liveUser),
  /** Viewers whom the host has invited to a seat; only the host gets them. */
  invitees: listField(liveUser),
  /** Viewers whom the host could invite; only the host gets them. */
  candidates: listField(liveUser),
});

export const coHostStore = createLiveStore({
  /** The hosts whose rooms are linked with this one. */
  connected: listField(coHost),
  invitees: listField(coHost),
  /** The host who asks this one, until there is an answer. */
  applicant: recordField(coHost),
  /** Hosts whom this one could ask. */
  candidates: listField(coHost),
  coHostStatus,
});

export const battleStore = createLiveStore({
  /** The running battle; `startTime` in milliseconds. */
  currentBattleInfo: recordField(z.object({ battleID: id, startTime: count })),
  /** The competing hosts. */
  battleUsers: listField(coHost),
  /** By the hosts' user ids: a like counts one, a gift its coins. */
  battleScore: numberMapField(),
});

export const barrageStore = createLiveStore({
  /** The latest lines. */
  messageList: listField(barrage),
  allowSendMessage: flagField(false),
});

export const likeStore = createLiveStore({ totalLikeCount: numberField() });

export const giftStore = createLiveStore({
  /** The gifts as a plain list, or grouped by kind. */
  usableGifts: listField(z.union([liveGift, z.object({ giftList: listOf(liveGift) })])),
});

/** The numbers of a live, during it and at its end. */
export const liveSummaryStore = createLiveStore({ summaryData: recordField(liveSummaryData) });

/**
 * The state of the live rooms and of this device, under the names that the service uses. The service and the device
 * change it; screens read it here.
 */
export const liveStates = {
  LoginStore: loginStore,
  LiveListStore: liveListStore,
  DeviceStore: deviceStore,
  BaseBeautyStore: baseBeautyStore,
  AudioEffectStore: audioEffectStore,
  LiveAudienceStore: liveAudienceStore,
  LiveSeatStore: liveSeatStore,
  CoGuestStore: coGuestStore,
  CoHostStore: coHostStore,
  BattleStore: battleStore,
  BarrageStore: barrageStore,
  LikeStore: likeStore,
  GiftStore: giftStore,
  LiveSummaryStore: liveSummaryStore,
};

export type LiveStoreName = keyof typeof liveStates;

export const isLiveStoreName = (name: string): name is LiveStoreName =>
  Object.hasOwn(liveStates, name);

/** Resets the states of all rooms that were left. */
export function forgetRoomsBut(roomID: string | null): void {
  for (const store of Object.values(liveStates)) store.forgetRoomsBut(roomID);
}
