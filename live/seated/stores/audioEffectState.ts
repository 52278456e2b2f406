import { flagField, codeField, numberField } from './fields';
import { createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';

const CHANGERS = [
  'NONE',
  'CHILD',
  'LITTLE_GIRL',
  'MAN',
  'HEAVY_METAL',
  'COLD',
  'FOREIGNER',
  'TRAPPED_BEAST',
  'FATSO',
  'STRONG_CURRENT',
  'HEAVY_MACHINERY',
  'ETHEREAL',
] as const;
export type AudioChangerType = (typeof CHANGERS)[number];

const REVERBS = [
  'NONE',
  'KTV',
  'SMALL_ROOM',
  'AUDITORIUM',
  'DEEP',
  'LOUD',
  'METALLIC',
  'MAGNETIC',
] as const;
export type AudioReverbType = (typeof REVERBS)[number];

/** How the host sounds, and whether they hear themselves in their headset. */
const audioEffectStore = createLiveStore('AudioEffectStore', {
  isEarMonitorOpened: flagField(false),
  /** From 0 to 100. */
  earMonitorVolume: numberField(100),
  audioChangerType: codeField<AudioChangerType, AudioChangerType>(CHANGERS, 'NONE'),
  audioReverbType: codeField<AudioReverbType, AudioReverbType>(REVERBS, 'NONE'),
});

const operations = {
  setAudioChangerType: operation<{ changerType: AudioChangerType }>('setAudioChangerType', {
    needs: ['changerType'],
    sends: ({ changerType }) => ({ changerType: CHANGERS.indexOf(changerType) }),
  }),
  setAudioReverbType: operation<{ reverbType: AudioReverbType }>('setAudioReverbType', {
    needs: ['reverbType'],
    sends: ({ reverbType }) => ({ reverbType: REVERBS.indexOf(reverbType) }),
  }),
  setVoiceEarMonitorEnable: operation<{ enable: boolean }>('setVoiceEarMonitorEnable', {
    needs: ['enable'],
  }),
  setVoiceEarMonitorVolume: operation<{ volume: number }>('setVoiceEarMonitorVolume', {
    needs: ['volume'],
  }),
};

export const useAudioEffectState = () => ({
  ...useLiveStore(audioEffectStore, null),
  ...operations,
});
