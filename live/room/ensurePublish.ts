import { onForeground } from '@/platform/device/appState';
import type { JoinedRoom } from '@/platform/rooms/rooms.types';

/** The devices that the user wants on air; a camera that they turned off stays off. */
export interface WantedDevices {
  camera: boolean;
  microphone: boolean;
}

/** A phone's first tries may fail; in ms from the beginning. */
const RETRY_DELAYS_MS = [0, 400, 1200, 2500];
const LAST_MS = 5000;

interface PublishingOptions {
  connection: Pick<JoinedRoom, 'now' | 'setCamera' | 'setMicrophone'>;
  wanted(): WantedDevices;
  /** The devices come with the connection: they are opened only if that fails. */
  areComing: boolean;
  /** Once, when the camera is on air. */
  onPublished(): void;
}

/**
 * Keeps the camera and microphone on air until it is stopped, after failed tries, a changed permission or a time in the
 * background.
 */
export function ensurePublish({ connection, wanted, areComing, onPublished }: PublishingOptions) {
  let isOver = false;
  let isBusy = false;
  let isAskedAgain = false;
  let isTold = false;
  let couldPublish = false;
  const canPublish = () => {
    const { connectionState: state, me } = connection.now.get();
    return state === 'here' && me.canPublish;
  };

  const warn = (error: unknown) => console.warn('[LiveKitLive] enableAV', error);
  /** If one device is refused, the other is still opened. */
  async function publish(): Promise<void> {
    const { camera, microphone } = wanted();
    if (microphone) await connection.setMicrophone(true).catch(warn);
    if (camera) await connection.setCamera(true).catch(warn);
  }
  async function tryPublish(): Promise<void> {
    if (isOver || !canPublish()) return;
    // A request during a running try causes another one afterwards.
    if (isBusy) {
      isAskedAgain = true;
      return;
    }
    isBusy = true;
    isAskedAgain = false;
    await publish();
    isBusy = false;
    if (isAskedAgain) void tryPublish();
  }

  const handleRoomState = () => {
    const { me } = connection.now.get();
    if (!isTold && me.isCameraOn && me.picture) {
      isTold = true;
      onPublished();
    }
    const can = canPublish();
    // Devices that were lost with the permission to publish come back with it.
    if (can && !couldPublish && (isTold || !areComing)) void tryPublish();
    couldPublish = can;
  };
  const stops = [connection.now.subscribe(handleRoomState), onForeground(() => void tryPublish())];
  const times = areComing ? [LAST_MS] : [...RETRY_DELAYS_MS, LAST_MS];
  const timers = times.map((after) => setTimeout(() => void tryPublish(), after));
  handleRoomState();
  return () => {
    isOver = true;
    stops.forEach((stop) => stop());
    timers.forEach(clearTimeout);
  };
}
