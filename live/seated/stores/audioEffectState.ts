import { useStore } from '@/foundation/flow/store';
import {
  AUDIO_CHANGERS,
  AUDIO_REVERBS,
  type AudioChangerType,
  type AudioReverbType,
} from '@/platform/liveRooms/codes';
import { audioEffectStore } from '@/platform/liveRooms/liveStates';
import { createStateEvents } from './liveEvents';
import { operation } from './operation';

const operations = {
  setAudioChangerType: operation<{ changerType: AudioChangerType }>('setAudioChangerType', {
    needs: ['changerType'],
    sends: ({ changerType }) => ({ changerType: AUDIO_CHANGERS.indexOf(changerType) }),
  }),
  setAudioReverbType: operation<{ reverbType: AudioReverbType }>('setAudioReverbType', {
    needs: ['reverbType'],
    sends: ({ reverbType }) => ({ reverbType: AUDIO_REVERBS.indexOf(reverbType) }),
  }),
  setVoiceEarMonitorEnable: operation<{ enable: boolean }>('setVoiceEarMonitorEnable', {
    needs: ['enable'],
  }),
  setVoiceEarMonitorVolume: operation<{ volume: number }>('setVoiceEarMonitorVolume', {
    needs: ['volume'],
  }),
};

const addAudioEffectListener = createStateEvents(audioEffectStore)();

export const useAudioEffectState = () => ({
  ...useStore(audioEffectStore.of(null)),
  ...operations,
  addAudioEffectListener,
});
