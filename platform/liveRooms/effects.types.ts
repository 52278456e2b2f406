import type { LocalAudioTrack, LocalVideoTrack } from 'livekit-client';
import type { AudioChangerType, AudioReverbType } from './codes';

/** Each from 0, which changes nothing, to 9. */
export interface Beauty {
  smoothLevel: number;
  whitenessLevel: number;
  ruddyLevel: number;
}

export interface Voice {
  audioChangerType: AudioChangerType;
  audioReverbType: AudioReverbType;
  isEarMonitorOpened: boolean;
  /** From 0 to 100. */
  earMonitorVolume: number;
  /** From 0 to 100: how much of the microphone the others hear. */
  captureVolume: number;
}

/** Changes the picture and sound that the user sends, and their own preview of both. */
export interface Effects {
  hasCaptureVolume: boolean;
  beautify(camera: LocalVideoTrack, beauty: Beauty): Promise<void>;
  /** Without a microphone, as soon as it is closed: calls have the same one. */
  changeVoice(microphone: LocalAudioTrack | null, voice: Voice): Promise<void>;
}
