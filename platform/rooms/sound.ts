import type { RemoteTrack } from 'livekit-client';

/** The phone plays what it receives by itself. */
export function playSound(_track: RemoteTrack): void {}
export function endSound(_track: RemoteTrack): void {}
