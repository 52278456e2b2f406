import { expect, it } from 'vitest';
import { formatElapsed } from './timeFormat';

it.each([
  [-3, '00:00'],
  [Number.NaN, '00:00'],
  [59.9, '00:59'],
  [3599, '59:59'],
  [3725, '1:02:05'],
  [36_061, '10:01:01'],
])('%s seconds are %s', (seconds, text) => expect(formatElapsed(seconds)).toBe(text));
