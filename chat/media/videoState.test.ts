import { expect, it } from 'vitest';
import { hidesControls, nextVideo, openingVideo, type VideoEvent } from './videoState';

const remote = 'https://x.y/a.mp4';
const found: VideoEvent = { type: 'found', uri: 'blob:copy' };
const at = (position: number): VideoEvent => ({
  type: 'progress',
  progress: { position, duration: 10, buffered: 10 },
});
const after = (...events: VideoEvent[]) => events.reduce(nextVideo, openingVideo);
const tap: VideoEvent = { type: 'tap' };
const toggle: VideoEvent = { type: 'toggle' };
const end: VideoEvent = { type: 'end' };
const failed: VideoEvent = { type: 'failed', remote };

it.each([
  ['plays by itself once loaded', [found, at(0)], { phase: 'ready', isPaused: false }],
  ['falls back from a broken copy', [found, failed], { phase: 'loading', uri: remote }],
  ['gives up where the film itself fails', [found, failed, failed], { phase: 'unplayable' }],
  ['stays given up', [found, failed, failed, tap, found], { phase: 'unplayable' }],
  [
    'stops at the end with its controls',
    [found, at(9), tap, end],
    { position: 10, isPaused: true },
  ],
  ['begins anew after the end', [found, at(9), end, toggle], { position: 0, isPaused: false }],
  ['goes on from the middle', [found, at(5), toggle, toggle], { position: 5, isPaused: false }],
] as const)('%s', (_what, events, expected) => {
  expect(after(...events)).toMatchObject(expected);
});

it('hides its controls only while it plays undisturbed', () => {
  const playing = after(found, at(3));
  expect(hidesControls(playing)).toBe(true);
  const stall: VideoEvent = { type: 'buffering', isBuffering: true };
  for (const event of [tap, toggle, stall]) {
    expect(hidesControls(nextVideo(playing, event))).toBe(false);
  }
});
