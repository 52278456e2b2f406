import { createStore } from '@/foundation/flow/store';
import type { Facing, JoinedRoom, LocalMedia } from '@/platform/rooms/rooms.types';
import { isInCall } from './muteDuringCalls';
import type { WantedDevices } from './ensurePublish';

/** Devices that were opened before joining are on air within this time, or never. */
const COMING_MS = 5000;

interface LiveAvControlsOptions {
  connection: Pick<JoinedRoom, 'now' | 'setCamera' | 'setMicrophone' | 'turnCamera'>;
  /** Already on its way into the room. */
  sends?: Promise<LocalMedia>;
}

/** The camera and microphone of a person on air: the devices that they want, and those that are open. */
export function createLiveAvControls({ connection, sends }: LiveAvControlsOptions) {
  const facing = createStore<Facing>('front');
  let wanted: WantedDevices = { camera: true, microphone: true };
  let coming: WantedDevices = { camera: sends !== undefined, microphone: sends !== undefined };
  /** Devices on their way into the room count as on. */
  const areOn = createStore(coming);

  const turnOff = (off: Promise<void>) =>
    off.catch((error: unknown) => console.warn('[LiveKitLive] device off', error));
  let patience: ReturnType<typeof setTimeout> | undefined;
  const syncWithRoom = () => {
    const { connectionState, me } = connection.now.get();
    if (sends && connectionState === 'here') patience ??= setTimeout(giveUp, COMING_MS);
    const hasCome = { camera: me.isCameraOn, microphone: me.isMicrophoneOn };
    // The user has turned the device off while it was on its way.
    if (coming.microphone && hasCome.microphone && !wanted.microphone) {
      void turnOff(connection.setMicrophone(false));
    }
    if (coming.camera && hasCome.camera && !wanted.camera)
      void turnOff(connection.setCamera(false));
    coming = {
      camera: coming.camera && !hasCome.camera,
      microphone: coming.microphone && !hasCome.microphone,
    };
    const next = {
      camera: coming.camera ? wanted.camera : hasCome.camera,
      microphone: coming.microphone ? wanted.microphone : hasCome.microphone,
    };
    areOn.set((now) =>
      now.camera === next.camera && now.microphone === next.microphone ? now : next,
    );
  };
  const stopLooking = connection.now.subscribe(syncWithRoom);
  function giveUp() {
    coming = { camera: false, microphone: false };
    syncWithRoom();
  }
  void sends?.then(({ picture, sound }) => {
    // A refused device isn't asked for again by itself; its button still does.
    wanted = { camera: wanted.camera && !!picture, microphone: wanted.microphone && !!sound };
    coming = {
      camera: coming.camera && !!picture,
      microphone: coming.microphone && !!sound && !isInCall(),
    };
    syncWithRoom();
  });

  return {
    facing,
    areOn,
    wanted: () => wanted,
    /** A new turn on air begins with both, and with the front camera. */
    begin() {
      wanted = { camera: true, microphone: true };
      facing.set('front');
    },
    async toggleMic() {
      const microphone = !areOn.get().microphone;
      wanted = { ...wanted, microphone };
      if (coming.microphone) return syncWithRoom();
      // During a call it only comes back afterwards.
      await connection.setMicrophone(microphone && !isInCall());
    },
    async toggleCam() {
      const camera = !areOn.get().camera;
      wanted = { ...wanted, camera };
      if (coming.camera) return syncWithRoom();
      await connection.setCamera(camera);
    },
    async flipCam() {
      const to = facing.get() === 'front' ? 'back' : 'front';
      await connection.turnCamera(to);
      facing.set(to);
      wanted = { ...wanted, camera: true };
    },
    end() {
      stopLooking();
      clearTimeout(patience);
    },
  };
}
