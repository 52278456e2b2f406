import type { NativeLiveApiResponse } from './liveRooms.types';

/** The answer for operations that this device or browser can't do. */
export const notSupported: NativeLiveApiResponse = { code: 100_006, message: 'NOT_SUPPORT' };
export const outOfRange: NativeLiveApiResponse = { code: -2, message: 'This is out of range' };

export const isPercent = (value: unknown): value is number =>
  typeof value === 'number' && value >= 0 && value <= 100;
