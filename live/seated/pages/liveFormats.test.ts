import { expect, test } from 'vitest';
import {
  formatViewers,
  toWholeMinutes,
  formatNetworkDelay,
  formatPacketLoss,
  formatLiveDuration,
} from './liveFormats';

test('numbers of a room are said as people read them', () => {
  const viewers = [0, 'x', 999, 1000, 1200, 1950, 12_345].map(formatViewers);
  expect(viewers).toEqual(['', '', '999', '1k', '1.2k', '2k', '12.3k']);
  expect([0, -5, NaN, 20_000, 90_000, 150_000].map(toWholeMinutes)).toEqual([0, 0, 0, 1, 2, 3]);
  expect(formatLiveDuration(1_000_400, 4_726_000)).toBe('01:02:06');
  expect(formatLiveDuration(0, 360_000_000)).toBe('100:00:00');
  expect(formatLiveDuration(5000, 0)).toBe('00:00:00');
});

test('a line is called bad above 100 ms and above a tenth lost', () => {
  expect([undefined, 100, 101].map(formatNetworkDelay).map(({ isBad }) => isBad)).toEqual([
    false,
    false,
    true,
  ]);
  const losses = [0.05, 0.12, 1, 3, 12].map(formatPacketLoss);
  expect(losses.map(({ text }) => text)).toEqual(['5.0%', '12.0%', '100.0%', '3.0%', '12.0%']);
  expect(losses.map(({ isBad }) => isBad)).toEqual([false, true, true, false, true]);
});
