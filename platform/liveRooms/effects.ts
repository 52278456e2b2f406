import type { Effects } from './effects.types';

/** The phone's camera and microphone go into the room as they are. */
export const effects = null as Effects | null;
