import * as z from 'zod/mini';
import { count } from '@/foundation/schemas/schemas';
import { flag, named, number, record } from './fields';
import { createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';

export type DeviceStatus = 'OFF' | 'ON';
const STATUSES: Readonly<Record<number, DeviceStatus>> = ['OFF', 'ON'];

const ERRORS = [
  'NO_ERROR',
  'NO_DEVICE_DETECTED',
  'NO_SYSTEM_PERMISSION',
  'NOT_SUPPORT_CAPTURE',
  'OCCUPIED_ERROR',
  'UNKNOWN_ERROR',
] as const;

export const MirrorType = { AUTO: 0, ENABLE: 1, DISABLE: 2 } as const;

/** The phone's own; a field is undefined until the device has told of it. */
const deviceStore = createLiveStore('DeviceStore', {
  microphoneStatus: named(STATUSES, undefined),
  microphoneLastError: named(ERRORS, undefined),
  cameraStatus: named(STATUSES, undefined),
  cameraLastError: named(ERRORS, undefined),
  isFrontCamera: flag(undefined),
  localMirrorType: number(MirrorType.AUTO),
  /** The line to the room is lost, and is being built again. */
  isReturning: flag(false),
  /** `delay` in milliseconds, the losses as parts of 1. */
  networkInfo: record(z.object({ delay: count, downLoss: count, upLoss: count })),
});

const operations = {
  openLocalCamera: operation<{ isFront?: boolean }>('openLocalCamera'),
  closeLocalCamera: operation('closeLocalCamera'),
  switchCamera: operation<{ isFront: boolean }>('switchCamera'),
  switchMirror: operation<{ mirrorType: number }>('switchMirror'),
  openLocalMicrophone: operation('openLocalMicrophone'),
  closeLocalMicrophone: operation('closeLocalMicrophone'),
};

export const useDeviceState = () => ({ ...useLiveStore(deviceStore, null), ...operations });
