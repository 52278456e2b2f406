/*
 * Records a voice message with the phone's microphone and hands it over as a picked file. The
 * first start creates one native recorder, which later starts prepare again; a failed start
 * releases it, so the next one begins afresh. Progress and the final duration are both read from
 * that recorder's status.
 */
import { AudioModule, RecordingPresets, type AudioRecorder } from 'expo-audio';
import type { RecordingProgress, VoiceRecorder } from './voiceRecorder.types';

/**
 * Android's own values are spread last and win over the shared ones. Without metering the status
 * has no level, and listeners would hear only SILENCE.
 */
const FORMAT = {
  ...RecordingPresets.HIGH_QUALITY,
  ...RecordingPresets.HIGH_QUALITY.android,
  isMeteringEnabled: true,
};
const SILENCE = -160;

export function createVoiceRecorder(): VoiceRecorder {
  let recorder: AudioRecorder | undefined;
  const progress = (): RecordingProgress => {
    const { durationMillis = 0, metering = SILENCE } = recorder?.getStatus() ?? {};
    return { position: durationMillis, level: metering };
  };
  return {
    async start() {
      // The phone gives one only to an app that is on screen.
      const opened = (recorder ??= new AudioModule.AudioRecorder(FORMAT));
      try {
        await opened.prepareToRecordAsync();
        opened.record();
      } catch (error) {
        // A recorder that has failed to start can't be prepared again.
        opened.release();
        recorder = undefined;
        throw error;
      }
    },
    async stop() {
      // Taken before the recorder stops, while its status still describes the running recording.
      const { position: duration } = progress();
      await recorder?.stop();
      if (!recorder?.uri) throw new Error('nothing was recorded');
      const type = 'audio/m4a';
      return { uri: recorder.uri, type, fileName: 'voice.m4a', fileSize: 0, duration };
    },
    subscribe(listener) {
      const timer = setInterval(() => recorder?.isRecording && listener(progress()), 100);
      return () => clearInterval(timer);
    },
  };
}
