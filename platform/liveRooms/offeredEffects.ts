import { effects } from './effects';

/** What this device can do to its own camera and microphone; nothing else is offered. */
export const offeredEffects = { beauty: effects !== null, sound: effects !== null };
