/*
 * Carries out the user's choices of volume, audio route, picture quality and screen sharing, and
 * records them in the device store. The operations share two notes: which track is the shared
 * screen, and which source was last fitted to which quality. Every change of the local devices
 * runs `syncScreenStatus`, which corrects the screen status and then lets `fit` bring a new camera
 * source to the chosen quality.
 */
import { LocalVideoTrack } from 'livekit-client';
import { callAudio } from '@/platform/rooms/callAudio';
import { AUDIO_ROUTES, deviceStatus, VIDEO_QUALITIES, type VideoQuality } from './codes';
import type { NativeLiveApiResponse } from './liveRooms.types';
import { deviceStore } from './liveStates';
import type { createMediaRooms } from './mediaRooms';
import { isPercent, notSupported, outOfRange } from './notSupported';
import type { createLocalDevices } from './localDevices';
import { captureScreen } from './captureScreen';

type Operation = (params: Record<string, unknown>) => Promise<NativeLiveApiResponse | void>;

/** In lines. */
const HEIGHTS: Readonly<Record<VideoQuality, number>> = {
  VIDEOQUALITY_360P: 360,
  VIDEOQUALITY_540P: 540,
  VIDEOQUALITY_720P: 720,
  VIDEOQUALITY_1080P: 1080,
};
/**
 * The quality in the store when this module loads, before the user has chosen any.
 */
const USUAL = deviceStore.of(null).get().localVideoQuality;
const SHAPE = 16 / 9;
/**
 * The type is tested first, because `in` alone would also accept the text '1' or an inherited
 * name.
 */
const isQualityCode = (value: unknown): value is keyof typeof VIDEO_QUALITIES =>
  typeof value === 'number' && value in VIDEO_QUALITIES;

/** The operations for the volume of the rooms, and the source and quality of the user's own picture. */
export function createDeviceChoices(
  devices: ReturnType<typeof createLocalDevices>,
  media: ReturnType<typeof createMediaRooms>,
): Record<string, Operation> {
  /** The screen takes the place of the camera's picture. */
  let screen: MediaStreamTrack | undefined;
  /** Which source has been set to the chosen quality. */
  let fitted: { source: MediaStreamTrack; quality: VideoQuality } | undefined;

  const ownPicture = () => {
    const { picture } = devices.now.get();
    return picture instanceof LocalVideoTrack ? picture : undefined;
  };
  async function fit() {
    const source = ownPicture()?.mediaStreamTrack;
    const { localVideoQuality: quality } = deviceStore.of(null).get();
    const isFitted = fitted ? fitted.source === source && fitted.quality === quality : false;
    // Nothing to do without a camera, for a shared screen, for a pair that is already fitted, or
    // while the usual quality was never left. Once something has been fitted, going back to the
    // usual quality does need a call.
    if (!source || source === screen || isFitted || (!fitted && quality === USUAL)) return;
    // Noted before the wait, so that a sync in the meantime doesn't ask for the same again.
    fitted = { source, quality };
    const height = HEIGHTS[quality];
    // For 720 lines the width is 720 × 16 / 9 = 1280.
    await source.applyConstraints({ height, width: Math.round(height * SHAPE) });
  }
  const syncScreenStatus = () => {
    // The track itself is compared, so a screen that was replaced by another source counts as
    // ended.
    const isShown = screen !== undefined && ownPicture()?.mediaStreamTrack === screen;
    if (!isShown) screen = undefined;
    deviceStore.change(null, { screenStatus: deviceStatus(isShown) });
    fit().catch((error: unknown) => console.warn('[LiveRooms] quality', error));
  };
  devices.now.subscribe(syncScreenStatus);

  return {
    async setOutputVolume({ volume }) {
      if (!isPercent(volume)) return outOfRange;
      // The store keeps percent, the rooms take a share: 50 becomes 0.5.
      media.setVolume(volume / 100);
      deviceStore.change(null, { outputVolume: volume });
    },
    async setAudioRoute({ audioRoute }) {
      if (!callAudio.hasSpeakerChoice) return notSupported;
      // Any value but 1 means the loudspeaker.
      const currentAudioRoute = AUDIO_ROUTES[audioRoute === 1 ? 1 : 0];
      await callAudio.setCallSpeaker(currentAudioRoute === 'SPEAKERPHONE');
      deviceStore.change(null, { currentAudioRoute });
    },
    async updateVideoQuality({ quality }) {
      if (!isQualityCode(quality)) return outOfRange;
      deviceStore.change(null, { localVideoQuality: VIDEO_QUALITIES[quality] });
      await fit();
    },
    /** Only during a live: before it there are no viewers. */
    async startScreenShare() {
      if (!captureScreen) return notSupported;
      const chosen = await captureScreen();
      try {
        // The screen is put into the camera's track, so that track has to exist first.
        await devices.openCamera();
        await ownPicture()?.replaceTrack(chosen, false);
      } catch (error) {
        // Otherwise the browser would go on capturing a screen that nobody sees.
        chosen.stop();
        throw error;
      }
      screen = chosen;
      // When the screen share ends, the camera's picture returns.
      chosen.addEventListener('ended', () => {
        screen = undefined;
        syncScreenStatus();
      });
      syncScreenStatus();
    },
    async stopScreenShare() {
      if (!screen) return;
      // Cleared before the wait, so that a sync during the restart already reports OFF.
      screen = undefined;
      await ownPicture()?.restartTrack();
      syncScreenStatus();
    },
  };
}
