/** The codes of the rooms and devices; the index in a list is the code. */
export const DEVICE_STATUSES = ['OFF', 'ON'] as const;
export type DeviceStatus = (typeof DEVICE_STATUSES)[number];
export const deviceStatus = (isOn: boolean): DeviceStatus => (isOn ? 'ON' : 'OFF');

/**
 * The position is the code here too, so OCCUPIED_ERROR is 4; a name put in between would shift all
 * codes after it.
 */
export const DeviceErrorEnum = [
  'NO_ERROR',
  'NO_DEVICE_DETECTED',
  'NO_SYSTEM_PERMISSION',
  'NOT_SUPPORT_CAPTURE',
  'OCCUPIED_ERROR',
  'UNKNOWN_ERROR',
] as const;
export type DeviceError = (typeof DeviceErrorEnum)[number];

export const MirrorType = { AUTO: 0, ENABLE: 1, DISABLE: 2 } as const;

/**
 * Code 0 is the loudspeaker and 1 the earpiece.
 */
export const AUDIO_ROUTES = ['SPEAKERPHONE', 'EARPIECE'] as const;
export type AudioOutput = (typeof AUDIO_ROUTES)[number];

/**
 * An object and not a list, because these codes start at 1: 0 stands for no quality.
 */
export const VIDEO_QUALITIES = {
  1: 'VIDEOQUALITY_360P',
  2: 'VIDEOQUALITY_540P',
  3: 'VIDEOQUALITY_720P',
  4: 'VIDEOQUALITY_1080P',
} as const;
export type VideoQuality = (typeof VIDEO_QUALITIES)[keyof typeof VIDEO_QUALITIES];

/**
 * NONE comes first in this list and in the reverbs, so code 0 leaves the voice as it is.
 */
export const AUDIO_CHANGERS = [
  'NONE',
  'CHILD',
  'LITTLE_GIRL',
  'MAN',
  'HEAVY_METAL',
  'COLD',
  'FOREIGNER',
  'TRAPPED_BEAST',
  'FATSO',
  'STRONG_CURRENT',
  'HEAVY_MACHINERY',
  'ETHEREAL',
] as const;
export type AudioChangerType = (typeof AUDIO_CHANGERS)[number];

export const AUDIO_REVERBS = [
  'NONE',
  'KTV',
  'SMALL_ROOM',
  'AUDITORIUM',
  'DEEP',
  'LOUD',
  'METALLIC',
  'MAGNETIC',
] as const;
export type AudioReverbType = (typeof AUDIO_REVERBS)[number];

/**
 * CONNECTED is 0 and therefore falsy: compare with the constant, not by truth.
 */
export const CoHostStatus = { CONNECTED: 0, DISCONNECTED: 1 } as const;
