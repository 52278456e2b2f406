/** What this device can do to its own camera and microphone; nothing else is offered. */
export const offeredEffects = { beauty: false, sound: false };
