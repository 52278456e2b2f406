import * as z from 'zod/mini';
import { count } from '@/foundation/schemas/schemas';
import { flagField, codeField, numberField, recordField } from './fields';
import { createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';

export type DeviceStatus = 'OFF' | 'ON';
const STATUSES: Readonly<Record<number, DeviceStatus>> = ['OFF', 'ON'];

const DeviceErrorEnum = [
  'NO_ERROR',
  'NO_DEVICE_DETECTED',
  'NO_SYSTEM_PERMISSION',
  'NOT_SUPPORT_CAPTURE',
  'OCCUPIED_ERROR',
  'UNKNOWN_ERROR',
] as const;

export const MirrorType = { AUTO: 0, ENABLE: 1, DISABLE: 2 } as const;

const AUDIO_ROUTES = ['SPEAKERPHONE', 'EARPIECE'] as const;
type AudioOutput = (typeof AUDIO_ROUTES)[number];

const VIDEO_QUALITIES = {
  1: 'VIDEOQUALITY_360P',
  2: 'VIDEOQUALITY_540P',
  3: 'VIDEOQUALITY_720P',
  4: 'VIDEOQUALITY_1080P',
} as const;
type VideoQuality = (typeof VIDEO_QUALITIES)[keyof typeof VIDEO_QUALITIES];
const qualityCode = (quality: VideoQuality) =>
  Number(Object.entries(VIDEO_QUALITIES).find(([, name]) => name === quality)?.[0] ?? 1);

/** The phone's own; a field is undefined until the device has told of it. */
export const deviceStore = createLiveStore('DeviceStore', {
  microphoneStatus: codeField(STATUSES, undefined),
  microphoneLastError: codeField(DeviceErrorEnum, undefined),
  cameraStatus: codeField(STATUSES, undefined),
  cameraLastError: codeField(DeviceErrorEnum, undefined),
  isFrontCamera: flagField(undefined),
  /** Both from 0 to 100: how much the others hear of us, and we of them. */
  captureVolume: numberField(100),
  outputVolume: numberField(100),
  currentAudioRoute: codeField(AUDIO_ROUTES, 'SPEAKERPHONE'),
  localVideoQuality: codeField(VIDEO_QUALITIES, 'VIDEOQUALITY_720P'),
  /** On while the others see our screen in place of the camera. */
  screenStatus: codeField(STATUSES, undefined),
  localMirrorType: numberField(MirrorType.AUTO),
  /** The line to the room is lost, and is being built again. */
  isReturning: flagField(false),
  /** `delay` in milliseconds, the losses as parts of 1. */
  networkInfo: recordField(z.object({ delay: count, downLoss: count, upLoss: count })),
});

const operations = {
  openLocalCamera: operation<{ isFront?: boolean }>('openLocalCamera'),
  closeLocalCamera: operation('closeLocalCamera'),
  switchCamera: operation<{ isFront: boolean }>('switchCamera'),
  switchMirror: operation<{ mirrorType: number }>('switchMirror'),
  openLocalMicrophone: operation('openLocalMicrophone'),
  closeLocalMicrophone: operation('closeLocalMicrophone'),
  setCaptureVolume: operation<{ volume: number }>('setCaptureVolume'),
  setOutputVolume: operation<{ volume: number }>('setOutputVolume'),
  setAudioRoute: operation<{ route: AudioOutput }>('setAudioRoute', {
    sends: ({ route }) => ({ audioRoute: route === 'EARPIECE' ? 1 : 0 }),
  }),
  updateVideoQuality: operation<{ quality: VideoQuality }>('updateVideoQuality', {
    sends: ({ quality }) => ({ quality: qualityCode(quality) }),
  }),
  startScreenShare: operation('startScreenShare'),
  stopScreenShare: operation('stopScreenShare'),
};

export const useDeviceState = () => ({ ...useLiveStore(deviceStore, null), ...operations });
