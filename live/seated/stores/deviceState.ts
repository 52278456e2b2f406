import { useStore } from '@/foundation/flow/store';
import { VIDEO_QUALITIES, type AudioOutput, type VideoQuality } from '@/platform/liveRooms/codes';
import { deviceStore } from '@/platform/liveRooms/liveStates';
import { createStateEvents } from './liveEvents';
import { operation } from './operation';

const qualityCode = (quality: VideoQuality) =>
  Number(Object.entries(VIDEO_QUALITIES).find(([, name]) => name === quality)?.[0] ?? 1);

const operations = {
  openLocalCamera: operation<{ isFront?: boolean }>('openLocalCamera'),
  closeLocalCamera: operation('closeLocalCamera'),
  switchCamera: operation<{ isFront: boolean }>('switchCamera'),
  switchMirror: operation<{ mirrorType: number }>('switchMirror'),
  openLocalMicrophone: operation('openLocalMicrophone'),
  closeLocalMicrophone: operation('closeLocalMicrophone'),
  setCaptureVolume: operation<{ volume: number }>('setCaptureVolume'),
  setOutputVolume: operation<{ volume: number }>('setOutputVolume'),
  setAudioRoute: operation<{ route: AudioOutput }>('setAudioRoute', {
    sends: ({ route }) => ({ audioRoute: route === 'EARPIECE' ? 1 : 0 }),
  }),
  updateVideoQuality: operation<{ quality: VideoQuality }>('updateVideoQuality', {
    sends: ({ quality }) => ({ quality: qualityCode(quality) }),
  }),
  startScreenShare: operation('startScreenShare'),
  stopScreenShare: operation('stopScreenShare'),
};

const addDeviceListener = createStateEvents(deviceStore)();

export const useDeviceState = () => ({
  ...useStore(deviceStore.of(null)),
  ...operations,
  addDeviceListener,
});
