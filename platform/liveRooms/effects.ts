import type { MediaStreamTrack as PhoneTrack } from '@livekit/react-native-webrtc';
import { requireOptionalNativeModule } from 'expo';
import type { Effects } from './effects.types';
import { voiceEffectOf } from './voices';

/** `modules/live-effects` has them in Kotlin. */
interface NativeEffects {
  /** Levels from 0 to 9, for every camera that has the effect "retouch". */
  setRetouch(smooth: number, white: number, ruddy: number): void;
  /** For the microphone, in calls too; the volume of the ear monitor goes from 0 to 1. */
  setVoice(
    pitch: number,
    echoSeconds: number,
    echoShare: number,
    echoHighest: number,
    earVolume: number,
  ): void;
}
const native = requireOptionalNativeModule<NativeEffects>('LiveEffects');

const NO_ECHO = { seconds: 0, share: 0, highest: 0 };
const retouched = new WeakSet<object>();
let isVoiceChanged = false;

export const effects: Effects | null = native && {
  hasCaptureVolume: false,
  async beautify({ mediaStreamTrack: track }, { smoothLevel, whitenessLevel, ruddyLevel }) {
    native.setRetouch(smoothLevel, whitenessLevel, ruddyLevel);
    const isPlain = smoothLevel + whitenessLevel + ruddyLevel === 0;
    if (isPlain || retouched.has(track)) return;
    // The effect stays for as long as the camera is open, and does nothing at the lowest levels.
    retouched.add(track);
    (track as unknown as PhoneTrack)._setVideoEffects(['retouch']);
  },
  async changeVoice(microphone, voice) {
    const { pitch, echo = NO_ECHO } = voiceEffectOf(voice);
    const earVolume = voice.isEarMonitorOpened ? voice.earMonitorVolume / 100 : 0;
    const isNatural = !microphone || (pitch === 1 && echo === NO_ECHO && earVolume === 0);
    if (isNatural && !isVoiceChanged) return;
    isVoiceChanged = !isNatural;
    if (isNatural) native.setVoice(1, 0, 0, 0, 0);
    else native.setVoice(pitch, echo.seconds, echo.share, echo.highest, earVolume);
  },
};
