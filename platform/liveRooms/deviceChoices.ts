import { LocalVideoTrack } from 'livekit-client';
import { callAudio } from '@/platform/rooms/callAudio';
import type { NativeLiveApiResponse } from './liveRooms.types';
import type { createMediaRooms } from './mediaRooms';
import { isPercent, notSupported, outOfRange } from './notSupported';
import type { createLocalDevices } from './localDevices';
import { captureScreen } from './captureScreen';
import type { createStates } from './states';

type Operation = (params: Record<string, unknown>) => Promise<NativeLiveApiResponse | void>;

/** By their codes, in lines. */
const QUALITIES: Readonly<Record<number, number>> = { 1: 360, 2: 540, 3: 720, 4: 1080 };
const USUAL = 3;
const SHAPE = 16 / 9;
const EARPIECE = 1;

/** How the rooms sound here, and what our own picture shows and how finely. */
export function createDeviceChoices(
  devices: ReturnType<typeof createLocalDevices>,
  media: ReturnType<typeof createMediaRooms>,
  states: ReturnType<typeof createStates>,
): Record<string, Operation> {
  const setDeviceState = (part: Record<string, unknown>) => states.set('DeviceStore', null, part);
  setDeviceState({
    outputVolume: 100,
    currentAudioRoute: 0,
    localVideoQuality: USUAL,
    screenStatus: 0,
  });

  /** The screen takes the place of the camera's picture. */
  let screen: MediaStreamTrack | undefined;
  /** Which source has been set to the chosen quality. */
  let fitted: { source: MediaStreamTrack; quality: number } | undefined;

  const ownPicture = () => {
    const { picture } = devices.now.get();
    return picture instanceof LocalVideoTrack ? picture : undefined;
  };
  async function fit() {
    const source = ownPicture()?.mediaStreamTrack;
    const quality = Number(states.get('DeviceStore', null).localVideoQuality);
    const isFitted = fitted ? fitted.source === source && fitted.quality === quality : false;
    if (!source || source === screen || isFitted || (!fitted && quality === USUAL)) return;
    fitted = { source, quality };
    const height = QUALITIES[quality] ?? 720;
    await source.applyConstraints({ height, width: Math.round(height * SHAPE) });
  }
  const syncScreenStatus = () => {
    const isShown = screen !== undefined && ownPicture()?.mediaStreamTrack === screen;
    if (!isShown) screen = undefined;
    const screenStatus = isShown ? 1 : 0;
    if (states.get('DeviceStore', null).screenStatus !== screenStatus)
      setDeviceState({ screenStatus });
    fit().catch((error: unknown) => console.warn('[LiveRooms] quality', error));
  };
  devices.now.subscribe(syncScreenStatus);

  return {
    async setOutputVolume({ volume }) {
      if (!isPercent(volume)) return outOfRange;
      media.setVolume(volume / 100);
      setDeviceState({ outputVolume: volume });
    },
    async setAudioRoute({ audioRoute }) {
      if (!callAudio.hasSpeakerChoice) return notSupported;
      await callAudio.setCallSpeaker(audioRoute !== EARPIECE);
      setDeviceState({ currentAudioRoute: audioRoute === EARPIECE ? EARPIECE : 0 });
    },
    async updateVideoQuality({ quality }) {
      if (typeof quality !== 'number' || !(quality in QUALITIES)) return outOfRange;
      setDeviceState({ localVideoQuality: quality });
      await fit();
    },
    /** Only on air: before that there is nobody to show it to. */
    async startScreenShare() {
      if (!captureScreen) return notSupported;
      const chosen = await captureScreen();
      try {
        await devices.openCamera();
        await ownPicture()?.replaceTrack(chosen, false);
      } catch (error) {
        chosen.stop();
        throw error;
      }
      screen = chosen;
      // Its end brings the camera back by itself.
      chosen.addEventListener('ended', () => {
        screen = undefined;
        syncScreenStatus();
      });
      syncScreenStatus();
    },
    async stopScreenShare() {
      if (!screen) return;
      screen = undefined;
      await ownPicture()?.restartTrack();
      syncScreenStatus();
    },
  };
}
