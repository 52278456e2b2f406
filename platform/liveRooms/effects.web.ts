import type { Track, TrackProcessor } from 'livekit-client';
import type { Beauty, Effects, Voice } from './effects.types';
import { createVoiceGraph } from './voiceGraph';

const FRAMES_PER_SECOND = 24;

/** Draws each frame with softer skin, more light and more colour. */
function createBeautifier(): TrackProcessor<Track.Kind.Video> & { beauty: Beauty } {
  const canvas = document.createElement('canvas');
  const pen = canvas.getContext('2d');
  let drawing: ReturnType<typeof setInterval> | undefined;

  const self: TrackProcessor<Track.Kind.Video> & { beauty: Beauty } = {
    name: 'beauty',
    beauty: { smoothLevel: 0, whitenessLevel: 0, ruddyLevel: 0 },
    async init({ track, element }) {
      const { width = 1280, height = 720 } = track.getSettings();
      Object.assign(canvas, { width, height });
      const draw = () => {
        if (!pen || !(element instanceof HTMLVideoElement) || element.readyState < 2) return;
        const { smoothLevel, whitenessLevel, ruddyLevel } = self.beauty;
        pen.globalAlpha = 1;
        pen.filter = `brightness(${1 + whitenessLevel * 0.025}) saturate(${1 + ruddyLevel * 0.04})`;
        pen.drawImage(element, 0, 0, width, height);
        // A blurred picture over the sharp one takes fine lines away and leaves the edges.
        pen.globalAlpha = smoothLevel * 0.07;
        pen.filter = `${pen.filter} blur(${Math.round(width / 160)}px)`;
        if (smoothLevel > 0) pen.drawImage(element, 0, 0, width, height);
        pen.globalAlpha = ruddyLevel * 0.012;
        pen.filter = 'none';
        pen.fillStyle = 'rgb(255, 90, 90)';
        if (ruddyLevel > 0) pen.fillRect(0, 0, width, height);
      };
      clearInterval(drawing);
      // Goes on, if slowly, while the page is behind others.
      drawing = setInterval(draw, 1000 / FRAMES_PER_SECOND);
      self.processedTrack ??= canvas.captureStream(FRAMES_PER_SECOND).getVideoTracks()[0];
    },
    restart: (options) => self.init(options),
    async destroy() {
      clearInterval(drawing);
    },
  };
  return self;
}

const isPlain = ({ smoothLevel, whitenessLevel, ruddyLevel }: Beauty) =>
  smoothLevel + whitenessLevel + ruddyLevel === 0;
const isNatural = ({ audioChangerType, audioReverbType, isEarMonitorOpened }: Voice) =>
  audioChangerType + audioReverbType === 0 && !isEarMonitorOpened;

const beautifiers = new WeakMap<object, ReturnType<typeof createBeautifier>>();
let sound: AudioContext | undefined;

/** A browser can do it by itself. */
export const effects: Effects | null = {
  async beautify(camera, beauty) {
    const known = beautifiers.get(camera);
    if (known) known.beauty = beauty;
    if (isPlain(beauty)) {
      beautifiers.delete(camera);
      if (known) await camera.stopProcessor();
    } else if (!known) {
      const beautifier = createBeautifier();
      beautifier.beauty = beauty;
      beautifiers.set(camera, beautifier);
      await camera.setProcessor(beautifier);
    }
  },
  async colour(microphone, voice) {
    if (isNatural(voice)) {
      if (microphone.getProcessor()) await microphone.stopProcessor();
      return;
    }
    sound ??= new AudioContext();
    microphone.setAudioContext(sound);
    let close = () => {};
    const processor: TrackProcessor<Track.Kind.Audio> = {
      name: 'voice',
      async init({ track }) {
        if (!sound) return;
        close();
        const graph = createVoiceGraph(sound, track, voice);
        close = graph.close;
        processor.processedTrack = graph.track;
      },
      restart: (options) => processor.init(options),
      async destroy() {
        close();
      },
    };
    await microphone.setProcessor(processor);
  },
};
