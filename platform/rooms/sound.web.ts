/*
 * Plays a remote track through a media element until `endSound` detaches it.
 */
import type { RemoteTrack } from 'livekit-client';

export function playSound(track: RemoteTrack): void {
  track.attach();
}

export function endSound(track: RemoteTrack): void {
  track.detach();
}
