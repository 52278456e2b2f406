import type { LocalAudioTrack } from 'livekit-client';
import { createStore } from '@/foundation/flow/store';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { waitUntil } from '@/foundation/flow/waitUntil';
import { LIVE_CAMERA } from '@/platform/rooms/liveCamera';
import { openLocalMedia } from '@/platform/rooms/rooms';
import type { Facing, JoinedRoom, LocalMedia, VideoTrack } from '@/platform/rooms/rooms.types';

/** The right to send may come a moment after the seat. */
const RIGHT_PATIENCE_MS = 5000;

export interface LocalDevicesState {
  isMicrophoneOn: boolean;
  isCameraOn: boolean;
  isFront: boolean;
  picture: VideoTrack | null;
  sound: LocalAudioTrack | null;
}

/** This phone's camera and microphone: opened for a preview first, and moved into a room as soon as there is one. */
export function createLocalDevices() {
  const now = createStore<LocalDevicesState>({
    isMicrophoneOn: false,
    isCameraOn: false,
    isFront: true,
    picture: null,
    sound: null,
  });
  const inTurn = serialQueue();
  let room: JoinedRoom | undefined;
  let stopFollowing: (() => void) | undefined;
  /** Open, but not in a room yet. */
  let camera: LocalMedia | null = null;
  let microphone: LocalMedia | null = null;
  /** The devices that the user has turned on, also while the connection to the room is being restored. */
  const wants = { camera: false, microphone: false };

  const change = (part: Partial<LocalDevicesState>) =>
    now.set((before) => {
      const next = { ...before, ...part };
      const names = Object.keys(next) as (keyof LocalDevicesState)[];
      return names.every((name) => next[name] === before[name]) ? before : next;
    });
  const syncWithRoom = () => {
    const me = room?.now.get().me;
    // Devices that were moved into a room belong to it.
    if (me?.picture) camera = null;
    if (me?.isMicrophoneOn) microphone = null;
    const picture = me?.picture ?? camera?.picture ?? null;
    const isCameraOn = me?.picture ? me.isCameraOn : camera !== null;
    const isMicrophoneOn = me?.isMicrophoneOn === true || microphone !== null;
    change({
      isCameraOn,
      isMicrophoneOn,
      picture: isCameraOn ? picture : null,
      sound: isMicrophoneOn ? (room?.ownSound() ?? microphone?.sound ?? null) : null,
    });
  };
  const closeCamera = () => {
    camera?.stop();
    camera = null;
  };
  const closeMicrophone = () => {
    microphone?.stop();
    microphone = null;
  };
  const facing = (isFront: boolean): Facing => (isFront ? 'front' : 'back');
  const mayPublish = async (joined: JoinedRoom) => {
    const { now: there } = joined;
    const isAllowed = () => {
      const { connectionState, me } = there.get();
      return (
        (connectionState === 'here' && me.canPublish) || connectionState === 'gone' || undefined
      );
    };
    await waitUntil(isAllowed, there.subscribe, RIGHT_PATIENCE_MS);
  };

  const openCamera = (isFront = now.get().isFront) =>
    inTurn(async () => {
      const { isCameraOn, isFront: wasFront } = now.get();
      const isTurn = isFront !== wasFront;
      wants.camera = true;
      if (isCameraOn && !isTurn) return;
      if (!room) {
        closeCamera();
        const wanted = { camera: true, microphone: false };
        camera = await openLocalMedia(LIVE_CAMERA, wanted, facing(isFront));
      }
      // If a room has begun meanwhile, the camera has to be opened in it.
      if (room) {
        closeCamera();
        await mayPublish(room);
        // A new room begins with the front camera.
        await (isTurn || !isFront ? room.turnCamera(facing(isFront)) : room.setCamera(true));
      }
      change({ isFront });
      syncWithRoom();
    });

  const openMicrophone = () =>
    inTurn(async () => {
      wants.microphone = true;
      if (now.get().isMicrophoneOn) return;
      if (!room)
        microphone = await openLocalMedia(LIVE_CAMERA, { camera: false, microphone: true });
      if (room) {
        closeMicrophone();
        await mayPublish(room);
        await room.setMicrophone(true);
      }
      syncWithRoom();
    });

  return {
    now,
    /** The open devices, for a room that is about to begin. */
    opened(): LocalMedia | undefined {
      const all = [camera, microphone].filter((one) => one !== null);
      if (all.length === 0) return undefined;
      return {
        picture: camera?.picture ?? null,
        sound: microphone?.sound ?? null,
        stop: () => all.forEach((one) => one.stop()),
      };
    },
    /** Without a room everything is closed. */
    use(joined: JoinedRoom | undefined) {
      stopFollowing?.();
      stopFollowing = joined?.now.subscribe(syncWithRoom);
      room = joined;
      if (!joined) {
        closeCamera();
        closeMicrophone();
        Object.assign(wants, { camera: false, microphone: false });
      }
      syncWithRoom();
      // A lost connection has closed the devices.
      const reopen = [
        wants.camera && !camera && openCamera(),
        wants.microphone && !microphone && openMicrophone(),
      ];
      Promise.all(reopen).catch((error: unknown) => console.warn('[LiveRooms] devices', error));
    },
    openCamera,
    /** Never turns it on. */
    turnCamera: async (isFront: boolean) => {
      if (now.get().isCameraOn) await openCamera(isFront);
    },
    closeCamera: () =>
      inTurn(async () => {
        wants.camera = false;
        closeCamera();
        if (now.get().isCameraOn) await room?.setCamera(false);
        syncWithRoom();
      }),
    openMicrophone,
    closeMicrophone: () =>
      inTurn(async () => {
        wants.microphone = false;
        closeMicrophone();
        if (now.get().isMicrophoneOn) await room?.setMicrophone(false);
        syncWithRoom();
      }),
  };
}
