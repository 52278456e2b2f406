/*
 * Records a voice message in the browser. Starting opens the microphone and feeds its stream both
 * to a MediaRecorder, which keeps the sound, and to an analyser, which only measures loudness.
 * Both live in one shared `current`, which subscribers poll and stopping takes away.
 */
import type { VoiceRecorder } from './voiceRecorder.types';

interface Recording {
  recorder: MediaRecorder;
  stream: MediaStream;
  context: AudioContext;
  analyser: AnalyserNode;
  startedAt: number;
}

const SILENCE = -160;

/** The format that phones play too, where this browser can write it. */
const formatOf = () =>
  ['audio/mp4', 'audio/webm'].find((type) => MediaRecorder.isTypeSupported(type)) ?? '';

/**
 * Turns the mean square of the latest samples into decibels. Samples of 0.1 throughout give a
 * power of 0.01, thus -20 dB. All zeros would give minus infinity, so they count as SILENCE.
 */
function levelOf(analyser: AnalyserNode): number {
  const samples = new Float32Array(analyser.fftSize);
  analyser.getFloatTimeDomainData(samples);
  const power = samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length;
  return power > 0 ? 10 * Math.log10(power) : SILENCE;
}

export function createVoiceRecorder(): VoiceRecorder {
  let current: Recording | undefined;
  return {
    async start() {
      const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
      const context = new AudioContext();
      const analyser = context.createAnalyser();
      context.createMediaStreamSource(stream).connect(analyser);
      const recorder = new MediaRecorder(stream, { mimeType: formatOf() });
      recorder.start();
      // Set last: when the microphone is refused, `current` stays empty and stopping fails with
      // "nothing was recorded".
      current = { recorder, stream, context, analyser, startedAt: Date.now() };
    },
    async stop() {
      if (!current) throw new Error('nothing was recorded');
      const { recorder, stream, context, startedAt } = current;
      // Cleared before the first wait, so that listeners hear nothing more and a second stop fails
      // at once.
      current = undefined;
      const bytes = await new Promise<Blob>((resolve) => {
        // The recorder was started without a time slice, so it gives the whole recording in one
        // piece after `stop`.
        recorder.ondataavailable = ({ data }) => resolve(data);
        recorder.stop();
      });
      // The browser shows that the microphone is open until its tracks end.
      stream.getTracks().forEach((track) => track.stop());
      await context.close();
      // The type may carry codecs after a semicolon, so only its beginning is compared.
      const isPhoneFormat = bytes.type.startsWith('audio/mp4');
      return {
        uri: URL.createObjectURL(bytes),
        type: isPhoneFormat ? 'audio/m4a' : 'audio/webm',
        fileName: isPhoneFormat ? 'voice.m4a' : 'voice.webm',
        fileSize: bytes.size,
        duration: Date.now() - startedAt,
      };
    },
    subscribe(listener) {
      const timer = setInterval(() => {
        if (!current) return;
        const { startedAt, analyser } = current;
        listener({ position: Date.now() - startedAt, level: levelOf(analyser) });
      }, 100);
      return () => clearInterval(timer);
    },
  };
}
