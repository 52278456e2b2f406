/*
 * Checks the countdown under a frozen clock: part of a minute rounds up, and a passed moment gives
 * undefined.
 */
import { expect, it, vi } from 'vitest';
import { formatTaskCenterCountdown } from './times';

it.each([
  [30_000, '1m'],
  [3_600_000, '1h 0m'],
  [-1, undefined],
])('%i ms ahead counts down from %s', (ahead, shown) => {
  vi.useFakeTimers({ now: 1_800_000_000_000 });
  expect(formatTaskCenterCountdown(new Date(Date.now() + ahead).toISOString())).toBe(shown);
  vi.useRealTimers();
});
