import { expect, it } from 'vitest';
import { formatCallLinkStats } from './callLinkStats';

it('tells what has arrived since the last look, and "-" for what is not known', () => {
  const before = { at: 1000, bytes: 1000, lost: 2 };
  const now = { at: 6000, bytes: 501_000, lost: 5, width: 640, height: 360, jitterS: 0.0124 };
  expect(formatCallLinkStats(before)).toBe('0x0 -kbps lost+- nack=- pli=- jitterMs=-');
  expect(formatCallLinkStats(now, before)).toBe('640x360 800kbps lost+3 nack=- pli=- jitterMs=12');
});
