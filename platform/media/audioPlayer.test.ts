import { AudioSession } from '@livekit/react-native';
import { setAudioModeAsync } from 'expo-audio';
import { expect, it, vi } from 'vitest';
import type * as CallAudioModule from '@/platform/rooms/callAudio';
import type * as PlayerModule from './audioPlayer';

vi.mock('expo-audio', () => ({
  setAudioModeAsync: vi.fn(async () => {}),
  createAudioPlayer: () => ({
    addListener(_event: string, listener: (status: object) => void) {
      queueMicrotask(() => listener({ isLoaded: true }));
      return { remove() {} };
    },
    replace() {},
    play() {},
  }),
}));
vi.mock('@livekit/react-native', () => ({
  AndroidAudioTypePresets: {},
  AudioSession: { configureAudio() {}, startAudioSession() {}, stopAudioSession() {} },
}));
vi.mock('react-native-incall-manager', () => ({
  default: { start() {}, stop() {}, setKeepScreenOn() {}, stopProximitySensor() {} },
}));

// Their forms for phones, which the tests' browser would not choose.
const { createAudioPlayer, playThroughEarpiece } =
  await vi.importActual<typeof PlayerModule>('./audioPlayer.ts');
const { callAudio } = await vi.importActual<typeof CallAudioModule>(
  '@/platform/rooms/callAudio.ts',
);

it('neither a tone nor a voice message turns a call at the ear over to the loudspeaker', async () => {
  const hearBoth = async () => {
    await createAudioPlayer({ isNotice: true }).play('tone.wav');
    await playThroughEarpiece(false);
  };
  await callAudio.begin({ isVideo: true, isCalling: false });
  await hearBoth();
  expect(setAudioModeAsync).not.toHaveBeenCalled();

  callAudio.end();
  await hearBoth();
  expect(setAudioModeAsync).toHaveBeenCalledTimes(2);
});

it('a call that comes while a voice message is at the ear leaves the loudspeaker on after it', async () => {
  const startAudioSession = vi.spyOn(AudioSession, 'startAudioSession');
  await playThroughEarpiece(true);
  await callAudio.begin({ isVideo: true, isCalling: false });
  expect(setAudioModeAsync).toHaveBeenLastCalledWith({ shouldRouteThroughEarpiece: false });
  const [leftEar = 0] = vi.mocked(setAudioModeAsync).mock.invocationCallOrder.slice(-1);
  expect(leftEar).toBeLessThan(startAudioSession.mock.invocationCallOrder[0] ?? 0);
  callAudio.end();
});
