import type { RemoteTrack } from 'livekit-client';

/** The phone plays what it receives by itself. */
export function playRemoteAudio(_track: RemoteTrack): void {}
export function stopRemoteAudio(_track: RemoteTrack): void {}
