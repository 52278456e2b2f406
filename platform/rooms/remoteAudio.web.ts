import type { RemoteTrack } from 'livekit-client';

export function playRemoteAudio(track: RemoteTrack): void {
  track.attach();
}

export function stopRemoteAudio(track: RemoteTrack): void {
  track.detach();
}
