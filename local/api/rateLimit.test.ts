import { afterEach, expect, it, vi } from 'vitest';
import { createRateLimit } from './rateLimit';

afterEach(() => void vi.useRealTimers());

it('slows somebody down until their time is over, however many others come meanwhile', () => {
  vi.useFakeTimers();
  const mayTry = createRateLimit(2, 1000);
  const tries = () => ['victim', 'victim', 'victim'].map(mayTry);
  expect(tries()).toEqual([true, true, false]);
  vi.advanceTimersByTime(500);
  for (let other = 0; other < 20_000; other += 1) mayTry(`invented ${other}`);
  expect(mayTry('victim')).toBe(false);
  vi.advanceTimersByTime(500);
  expect(tries()).toEqual([true, true, false]);
});
