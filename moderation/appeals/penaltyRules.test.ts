import { describe, expect, it } from 'vitest';
import { t } from '@/foundation/i18n/texts';
import {
  isAccountLimited,
  penaltyLabel,
  penaltyLadderIndex,
  penaltyProgress,
  remainingText,
} from './penaltyRules';

it.each([
  ['hide_content', 'Content removed', 0, false],
  ['mute_7d', 'Muted for 7 days', 2, true],
  ['ban_permanent', 'Permanently banned', 4, true],
  ['toString', 'toString', 1, false],
  [undefined, 'Enforcement action', 1, false],
])('%s is called %j and stands on step %i', (action, label, step, isLimited) => {
  expect(penaltyLabel(action, t)).toBe(label);
  expect(penaltyLadderIndex(action)).toBe(step);
  expect(isAccountLimited(action)).toBe(isLimited);
});

describe('of a penalty that began at noon', () => {
  const noon = Date.parse('2026-10-17T12:00:00Z');
  const hour = 3_600_000;
  it.each([
    ['mute_3d', -1, 0, '3d 1h left'],
    ['mute_3d', 36, 0.5, '1d 12h left'],
    ['mute_7d', 24.5, 24.5 / 168, '5d 23h left'],
    ['mute_3d', 71.5, 71.5 / 72, '0h left'],
    ['mute_3d', 96, 1, 'Expired'],
    ['ban_permanent', 9000, 0.32, 'Pending removal'],
  ])('%s, after %d hours %d is over: %s', (action, hours, share, left) => {
    const start = new Date(noon).toISOString();
    const now = noon + hours * hour;
    expect(penaltyProgress(start, action, now)).toBeCloseTo(share);
    expect(remainingText(start, action, t, now)).toBe(left);
  });
  it('nothing is said of one whose beginning is not known', () => {
    expect(remainingText('', 'mute_3d', t)).toBe('Time remaining unknown');
  });
});
