import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { seatPlace } from './seatPlace';
import { seatTapOpens } from './seatTap';
import { createDoubleTapDetector } from './doubleTap';

const canvas = { w: 720, h: 1280 };
const region = { x: 360, y: 180, w: 360, h: 480 };

test.each([
  ['one alone fills the page', true, 360, 800, 30, [0, 0, 360, 800]],
  ['several are as wide as a phone', false, 360, 800, 0, [180, 90, 180, 240]],
  ["and begin below the phone's own bar", false, 360, 800, 30, [180, 120, 180, 240]],
  ['and in the middle of a wide window', false, 1000, 640, 0, [500, 90, 180, 240]],
])('%s', (_, isAlone, pageWidth, pageHeight, barHeight, place) => {
  const page = { width: pageWidth, height: pageHeight };
  const layout = { isAlone, canvas, page, barHeight };
  const { left, top, width, height } = seatPlace({ region }, layout);
  expect([left, top, width, height]).toEqual(place);
});

test('a tap on a seat opens what whoever taps may do there', () => {
  const tap = { isHost: false, isOwnSeat: false, isHostsSeat: false, isMeetingHost: false };
  const host = { ...tap, isHost: true };
  expect([
    seatTapOpens({ ...host, isOwnSeat: true, isHostsSeat: true, isMeetingHost: true }),
    seatTapOpens(host),
    seatTapOpens({ ...host, isMeetingHost: true }),
    seatTapOpens({ ...tap, isOwnSeat: true }),
    seatTapOpens(tap),
    seatTapOpens({ ...tap, isHostsSeat: true }),
  ]).toEqual(['tools', 'tools', null, 'tools', 'card', null]);
});

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('two quick taps are one double tap and open nothing', () => {
  const heard: string[] = [];
  const { tap } = createDoubleTapDetector();
  const touch = (name: string) =>
    tap(
      () => heard.push(name),
      () => heard.push('twice'),
    );
  touch('first');
  vi.advanceTimersByTime(200);
  touch('second');
  vi.advanceTimersByTime(1000);
  touch('third');
  vi.advanceTimersByTime(301);
  touch('fourth');
  vi.advanceTimersByTime(301);
  expect(heard).toEqual(['twice', 'third', 'fourth']);
});
