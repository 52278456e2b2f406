import { effects } from './effects';

/** The effects that this device supports; others aren't offered. */
export const offeredEffects = { beauty: effects !== null, sound: effects !== null };
