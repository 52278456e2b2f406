import { describe, expect, it } from 'vitest';
import {
  doubleTapped,
  frameOf,
  pageAfterSwipe,
  pinched,
  WHOLE,
  withinPage,
} from './previewImageFrame';

const page = { width: 400, height: 920 };
const centre = { x: 200, y: 460 };

describe('a picture on its page', () => {
  it.each([
    ['a small one keeps its size', [200, 100], { width: 200, oneToOneScale: 1, maxScale: 3 }, 1.5],
    ['one four times too wide', [1600, 400], { width: 400, oneToOneScale: 4, maxScale: 4 }, 4],
    ['a very long one', [400, 8000], { height: 800, oneToOneScale: 5, maxScale: 5 }, 5],
    ['one of unknown size', [0, 0], { width: 400, height: 480, maxScale: 3 }, 1.8],
  ] as const)('%s', (_what, [width, height], expected, zoom) => {
    const frame = frameOf({ width, height }, page);
    expect(frame).toMatchObject(expected);
    const zoomed = doubleTapped(WHOLE, centre, frame, page);
    expect(zoomed).toEqual({ scale: zoom, x: 0, y: 0 });
    expect(doubleTapped(zoomed, centre, frame, page)).toEqual(WHOLE);
  });

  const frame = frameOf({ width: 1600, height: 1600 }, page);

  it('keeps the tapped point under the finger, and no gap at the edge', () => {
    const point = { x: 300, y: 460 };
    expect(doubleTapped(WHOLE, point, frame, page)).toEqual({ scale: 4, x: -300, y: 0 });
    expect(doubleTapped(WHOLE, { x: 400, y: 460 }, frame, page).x).toBe(-600);
    expect(withinPage({ scale: 1, x: 50, y: 50 }, frame, page)).toEqual(WHOLE);
  });

  it('follows two fingers', () => {
    const moved = pinched(WHOLE, { by: 2, from: centre, to: { x: 250, y: 460 } }, frame, page);
    expect(moved).toEqual({ scale: 2, x: 50, y: 0 });
    expect(pinched(moved, { by: 0.1, from: centre, to: centre }, frame, page)).toEqual(WHOLE);
    expect(pinched(WHOLE, { by: 9, from: centre, to: centre }, frame, page).scale).toBe(4);
  });
});

it.each([
  [2, -250, 0, 3],
  [2, -150, 0, 2],
  [2, -40, -900, 3],
  [2, 40, 900, 1],
  [2, -40, 900, 2],
  [0, 300, 0, 0],
  [4, -300, -900, 4],
])('from picture %i, %i px at %i px/s lead to picture %i', (index, moved, velocity, next) => {
  expect(pageAfterSwipe(index, { moved, velocity }, 400, 5)).toBe(next);
});
