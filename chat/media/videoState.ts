import type { VideoProgress } from '@/platform/media/VideoSurface.types';

/** The state of the full-screen video player. */
export interface VideoState extends VideoProgress {
  /** "resolving" until there is an address to play from. */
  phase: 'resolving' | 'loading' | 'ready' | 'unplayable';
  uri: string;
  isPaused: boolean;
  areControlsShown: boolean;
  /** Grows with everything the user does; the controls hide a while after the last. */
  touches: number;
}

export type VideoEvent =
  | { type: 'found'; uri: string }
  | { type: 'progress'; progress: VideoProgress }
  | { type: 'buffering'; isBuffering: boolean }
  | { type: 'end' }
  | { type: 'failed'; remote: string }
  | { type: 'tap' }
  | { type: 'toggle' }
  | { type: 'seek'; position: number }
  | { type: 'rest' };

export const openingVideo: VideoState = {
  phase: 'resolving',
  uri: '',
  isPaused: false,
  areControlsShown: true,
  touches: 0,
  position: 0,
  duration: 0,
  buffered: 0,
};

/** So close to its end a film begins anew when it is played again. */
const END_S = 0.25;

export const isAtEnd = ({ position, duration }: VideoProgress): boolean =>
  duration > 0 && position >= duration - END_S;

const touched = (state: VideoState): VideoState => ({
  ...state,
  areControlsShown: true,
  touches: state.touches + 1,
});

export function nextVideo(state: VideoState, event: VideoEvent): VideoState {
  if (state.phase === 'unplayable') return state;
  switch (event.type) {
    case 'found':
      return { ...state, phase: 'loading', uri: event.uri };
    case 'progress': {
      const isLoaded = state.phase === 'loading' && event.progress.duration > 0;
      return { ...state, ...event.progress, phase: isLoaded ? 'ready' : state.phase };
    }
    case 'buffering':
      if (state.phase === 'resolving') return state;
      return { ...state, phase: event.isBuffering ? 'loading' : 'ready' };
    case 'end':
      return { ...touched(state), position: state.duration, isPaused: true };
    case 'failed':
      // If the downloaded copy can't be played, the video is streamed instead, once.
      return state.uri === event.remote
        ? { ...state, phase: 'unplayable' }
        : { ...state, phase: 'loading', uri: event.remote };
    case 'tap':
      return { ...touched(state), areControlsShown: !state.areControlsShown };
    case 'toggle':
      return {
        ...touched(state),
        isPaused: !state.isPaused,
        position: state.isPaused && isAtEnd(state) ? 0 : state.position,
      };
    case 'seek':
      return { ...touched(state), position: event.position };
    case 'rest':
      return { ...state, areControlsShown: false };
  }
}

/** The controls hide only while the video plays. */
export const hidesControls = ({ phase, isPaused, areControlsShown }: VideoState): boolean =>
  phase === 'ready' && !isPaused && areControlsShown;
