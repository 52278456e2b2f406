import type { RemoteTrack } from 'livekit-client';

/** Phones play received sound by themselves. */
export function playRemoteAudio(_track: RemoteTrack): void {}
export function stopRemoteAudio(_track: RemoteTrack): void {}
