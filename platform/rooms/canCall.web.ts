/** Browsers have no camera and microphone for pages without encryption, other than those of the same machine. */
export const canCall = (): boolean =>
  'RTCPeerConnection' in globalThis && 'mediaDevices' in navigator;
