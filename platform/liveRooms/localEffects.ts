/*
 * Keeps the user's beauty and voice settings in the stores of the device (room id null) and puts
 * them onto the camera picture and microphone sound now in use. A setter checks its parameter,
 * writes the store and runs `apply`, which reads the devices and the stores afresh. A change of
 * the devices runs `apply` too, so a track that is opened later gets the settings chosen before
 * it.
 */
import { LocalVideoTrack } from 'livekit-client';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { AUDIO_CHANGERS, AUDIO_REVERBS } from './codes';
import { effects } from './effects';
import { audioEffectStore, baseBeautyStore, deviceStore } from './liveStates';
import type { NativeLiveApiResponse } from './liveRooms.types';
import { isPercent, notSupported, outOfRange } from './notSupported';
import type { createLocalDevices } from './localDevices';

type Params = Record<string, unknown>;

const HIGHEST_LEVEL = 9;

/**
 * Both ends count, fractions pass, and NaN fails because its comparisons are false.
 */
const isLevel = (value: unknown): value is number =>
  typeof value === 'number' && value >= 0 && value <= HIGHEST_LEVEL;
const isFlag = (value: unknown): value is boolean => typeof value === 'boolean';

/** The user's beauty and voice effects, for any camera and microphone that they use. */
export function createLocalEffects(devices: ReturnType<typeof createLocalDevices>) {
  const inTurn = serialQueue();

  const apply = () =>
    inTurn(async () => {
      // Read inside the queued task, not when `apply` is called, so a run that starts late still
      // uses the newest devices and settings.
      const { picture, sound } = devices.now.get();
      // The picture is null while the camera is off; the voice is still updated then.
      if (picture instanceof LocalVideoTrack) {
        await effects?.beautify(picture, baseBeautyStore.of(null).get());
      }
      // The capture volume is kept with the device state, so it is merged into the voice settings
      // here.
      const { captureVolume } = deviceStore.of(null).get();
      await effects?.changeVoice(sound, { ...audioEffectStore.of(null).get(), captureVolume });
    });
  // Nobody awaits this run, so a failure has to be caught here, or it would be an unhandled
  // rejection.
  devices.now.subscribe(() => {
    apply().catch((error: unknown) => console.warn('[LiveRooms] effects', error));
  });

  // Builds a setter. Missing effects are answered before the parameter is looked at, and a refused
  // value leaves the store untouched. The store changes before `apply` runs, so if that fails, the
  // caller's promise rejects but the new setting stays.
  const set =
    <Value>(
      given: string,
      isGood: (value: unknown) => value is Value,
      change: (value: Value) => void,
      refusal = outOfRange,
    ) =>
    async (params: Params): Promise<NativeLiveApiResponse | void> => {
      if (!effects) return notSupported;
      const value = params[given];
      if (!isGood(value)) return refusal;
      change(value);
      await apply();
    };
  const setBeauty = (name: 'smoothLevel' | 'whitenessLevel' | 'ruddyLevel') =>
    set(name, isLevel, (level) => baseBeautyStore.change(null, { [name]: level }), {
      ...outOfRange,
      message: `${name} must be between 0 and ${HIGHEST_LEVEL}`,
    });
  // `in` tests for an index of the array: with two names, 0 and 1 pass, while 2, -1 and 0.5 are
  // refused. So the lookup by code in the setters finds a name.
  const isCodeOf =
    (names: readonly string[]) =>
    (value: unknown): value is number =>
      typeof value === 'number' && value in names;

  return {
    setSmoothLevel: setBeauty('smoothLevel'),
    setWhitenessLevel: setBeauty('whitenessLevel'),
    setRuddyLevel: setBeauty('ruddyLevel'),
    setAudioChangerType: set('changerType', isCodeOf(AUDIO_CHANGERS), (code) =>
      audioEffectStore.change(null, { audioChangerType: AUDIO_CHANGERS[code] }),
    ),
    setAudioReverbType: set('reverbType', isCodeOf(AUDIO_REVERBS), (code) =>
      audioEffectStore.change(null, { audioReverbType: AUDIO_REVERBS[code] }),
    ),
    setVoiceEarMonitorEnable: set('enable', isFlag, (isEarMonitorOpened) =>
      audioEffectStore.change(null, { isEarMonitorOpened }),
    ),
    setVoiceEarMonitorVolume: set('volume', isPercent, (earMonitorVolume) =>
      audioEffectStore.change(null, { earMonitorVolume }),
    ),
    setCaptureVolume: effects?.hasCaptureVolume
      ? set('volume', isPercent, (captureVolume) => deviceStore.change(null, { captureVolume }))
      : async () => notSupported,
  };
}
