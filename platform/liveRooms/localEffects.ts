import { LocalVideoTrack } from 'livekit-client';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { effects } from './effects';
import type { NativeLiveApiResponse } from './liveRooms.types';
import { isPercent, notSupported, outOfRange } from './notSupported';
import type { createLocalDevices } from './localDevices';
import type { createStates } from './states';

type Params = Record<string, unknown>;

const BEAUTY = 'BaseBeautyStore';
const VOICE = 'AudioEffectStore';
const DEVICES = 'DeviceStore';
const HIGHEST_LEVEL = 9;
const LOUDEST = 100;

const numberIn = (value: unknown, most: number) =>
  typeof value === 'number' && value >= 0 && value <= most;

/** How somebody looks and sounds to the others, whatever camera and microphone they use. */
export function createLocalEffects(
  devices: ReturnType<typeof createLocalDevices>,
  states: ReturnType<typeof createStates>,
) {
  const inTurn = serialQueue();
  const numberOf = (store: string, name: string) => Number(states.get(store, null)[name] ?? 0);

  const apply = () =>
    inTurn(async () => {
      const { picture, sound } = devices.now.get();
      if (picture instanceof LocalVideoTrack) {
        await effects?.beautify(picture, {
          smoothLevel: numberOf(BEAUTY, 'smoothLevel'),
          whitenessLevel: numberOf(BEAUTY, 'whitenessLevel'),
          ruddyLevel: numberOf(BEAUTY, 'ruddyLevel'),
        });
      }
      await effects?.changeVoice(sound, {
        audioChangerType: numberOf(VOICE, 'audioChangerType'),
        audioReverbType: numberOf(VOICE, 'audioReverbType'),
        isEarMonitorOpened: states.get(VOICE, null).isEarMonitorOpened === true,
        earMonitorVolume: numberOf(VOICE, 'earMonitorVolume'),
        captureVolume: numberOf(DEVICES, 'captureVolume'),
      });
    });
  devices.now.subscribe(() => {
    apply().catch((error: unknown) => console.warn('[LiveRooms] effects', error));
  });
  states.set(VOICE, null, { earMonitorVolume: LOUDEST });
  states.set(DEVICES, null, { captureVolume: LOUDEST });

  const set =
    (store: string, given: string, name: string, isGood: (value: unknown) => boolean) =>
    async (params: Params): Promise<NativeLiveApiResponse | void> => {
      if (!effects) return notSupported;
      if (!isGood(params[given])) return outOfRange;
      states.set(store, null, { [name]: params[given] });
      await apply();
    };
  const level = (name: string) =>
    set(BEAUTY, name, name, (value) => numberIn(value, HIGHEST_LEVEL));
  const code = (value: unknown) => numberIn(value, Infinity);

  return {
    setSmoothLevel: level('smoothLevel'),
    setWhitenessLevel: level('whitenessLevel'),
    setRuddyLevel: level('ruddyLevel'),
    setAudioChangerType: set(VOICE, 'changerType', 'audioChangerType', code),
    setAudioReverbType: set(VOICE, 'reverbType', 'audioReverbType', code),
    setVoiceEarMonitorEnable: set(
      VOICE,
      'enable',
      'isEarMonitorOpened',
      (value) => typeof value === 'boolean',
    ),
    setVoiceEarMonitorVolume: set(VOICE, 'volume', 'earMonitorVolume', isPercent),
    setCaptureVolume: effects?.hasCaptureVolume
      ? set(DEVICES, 'volume', 'captureVolume', isPercent)
      : async () => notSupported,
  };
}
