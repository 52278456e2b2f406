/*
 * Changes the user's picture and voice in the browser through LiveKit processors. For the picture,
 * a timer draws camera frames on a canvas, whose stream is sent in place of the camera's; each
 * camera keeps one beautifier, and new levels are simply handed to it. For the voice, each change
 * that isn't natural sets a new processor around a voice graph, and all of them share one audio
 * context. Settings that change nothing remove the processor, so the plain track is sent again.
 */
import type { Track, TrackProcessor } from 'livekit-client';
import { withTimeout } from '@/foundation/flow/withTimeout';
import type { Beauty, Effects, Voice } from './effects.types';
import { freezeFrame } from './freezeFrame';
import { createVoiceGraph } from './voiceGraph';

const FRAMES_PER_SECOND = 24;
/**
 * The coarse copy has a sixth of the width and height: 1280 × 720 becomes 213 × 120.
 */
const COARSER = 6;

const CAMERA_PATIENCE_MS = 1000;

/** Until the camera's first frame is drawn, the canvas would be black. */
async function begins(track: MediaStreamTrack, element?: HTMLMediaElement): Promise<void> {
  // An element that already has a stream is left alone. A failed or slow start is ignored, so the
  // effect begins after a second at the latest.
  if (!element || element.srcObject) return;
  Object.assign(element, { muted: true, playsInline: true, srcObject: new MediaStream([track]) });
  await withTimeout(element.play(), CAMERA_PATIENCE_MS).catch(() => {});
}

/** Draws each frame with softer skin, more light and more colour. */
function createBeautifier(): TrackProcessor<Track.Kind.Video> & { beauty: Beauty } {
  const canvas = document.createElement('canvas');
  const pen = canvas.getContext('2d');
  const coarse = document.createElement('canvas');
  const coarsePen = coarse.getContext('2d');
  let drawing: ReturnType<typeof setTimeout> | undefined;

  // `draw` reads `beauty` anew for each frame, so other levels show without a restart.
  const self: TrackProcessor<Track.Kind.Video> & { beauty: Beauty } = {
    name: 'beauty',
    beauty: { smoothLevel: 0, whitenessLevel: 0, ruddyLevel: 0 },
    async init({ track, element }) {
      await begins(track, element);
      const { width = 1280, height = 720 } = track.getSettings();
      Object.assign(canvas, { width, height });
      Object.assign(coarse, { width: width / COARSER, height: height / COARSER });
      const draw = () => {
        // Below 2 the element has no current frame; the canvas then keeps its last picture.
        if (!pen || !(element instanceof HTMLVideoElement) || element.readyState < 2) return;
        const { smoothLevel, whitenessLevel, ruddyLevel } = self.beauty;
        const lay = (alpha: number, blend: GlobalCompositeOperation, colour: string) => {
          if (alpha === 0) return;
          Object.assign(pen, { globalAlpha: alpha, globalCompositeOperation: blend });
          pen.fillStyle = colour;
          pen.fillRect(0, 0, width, height);
        };
        Object.assign(pen, { globalAlpha: 1, globalCompositeOperation: 'source-over' });
        pen.drawImage(element, 0, 0, width, height);
        if (smoothLevel > 0) {
          // Blending a coarse copy over the fine picture softens small lines and keeps the edges; it costs less than a
          // blur.
          coarsePen?.drawImage(canvas, 0, 0, coarse.width, coarse.height);
          // At level 9 the coarse copy covers the fine one by 9 × 0.06 = 0.54, so more than 0.4 of
          // the detail remains.
          pen.globalAlpha = smoothLevel * 0.06;
          pen.drawImage(coarse, 0, 0, width, height);
        }
        lay(whitenessLevel * 0.04, 'soft-light', 'white');
        lay(ruddyLevel * 0.03, 'soft-light', 'rgb(255, 70, 70)');
      };
      // `restart` comes through here too; without this, two timers would draw side by side.
      clearTimeout(drawing);
      // A timer goes on in a hidden page, where frames stop. A slow device keeps half of its time for the rest.
      const next = () => {
        const began = performance.now();
        draw();
        const cost = performance.now() - began;
        // A frame that took 10 ms is followed by a wait of about 32 ms, which makes 24 a second.
        // One that took 30 ms is followed by 30 ms, not 12.
        drawing = setTimeout(next, Math.max(1000 / FRAMES_PER_SECOND - cost, cost));
      };
      next();
      // Made once: after a restart the same canvas goes on feeding the same track, so its
      // receivers need no new one.
      self.processedTrack ??= canvas.captureStream(FRAMES_PER_SECOND).getVideoTracks()[0];
    },
    restart: (options) => self.init(options),
    async destroy() {
      clearTimeout(drawing);
    },
  };
  return self;
}

const isPlain = ({ smoothLevel, whitenessLevel, ruddyLevel }: Beauty) =>
  smoothLevel + whitenessLevel + ruddyLevel === 0;
/**
 * The volume of the ear monitor doesn't count, since it matters only while the monitor is open.
 */
const isNatural = ({ audioChangerType, audioReverbType, ...voice }: Voice) =>
  audioChangerType === 'NONE' &&
  audioReverbType === 'NONE' &&
  !voice.isEarMonitorOpened &&
  voice.captureVolume === 100;

const beautifiers = new WeakMap<object, ReturnType<typeof createBeautifier>>();
let sound: AudioContext | undefined;

/** A browser can do it by itself. */
export const effects: Effects | null = {
  hasCaptureVolume: true,
  // A camera with a beautifier just gets the new levels; one without gets a beautifier only when
  // the levels change something. The frozen frame covers the preview while the processor is put in
  // or taken out.
  async beautify(camera, beauty) {
    const known = beautifiers.get(camera);
    if (known) known.beauty = beauty;
    if (isPlain(beauty)) {
      beautifiers.delete(camera);
      if (known) await freezeFrame(camera.attachedElements, () => camera.stopProcessor());
    } else if (!known) {
      const beautifier = createBeautifier();
      beautifier.beauty = beauty;
      // Noted before the wait, so that a second call during the start only changes the levels.
      beautifiers.set(camera, beautifier);
      await freezeFrame(camera.attachedElements, () => camera.setProcessor(beautifier));
    }
  },
  async changeVoice(microphone, voice) {
    if (!microphone) return;
    if (isNatural(voice)) {
      if (microphone.getProcessor()) await microphone.stopProcessor();
      return;
    }
    // Made at the first changed voice and kept for later ones.
    sound ??= new AudioContext();
    // LiveKit needs the context on the track before it accepts an audio processor.
    microphone.setAudioContext(sound);
    let close = () => {};
    const processor: TrackProcessor<Track.Kind.Audio> = {
      name: 'voice',
      async init({ track }) {
        if (!sound) return;
        // A restart brings another source track, so the graph around the old one is closed first.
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
