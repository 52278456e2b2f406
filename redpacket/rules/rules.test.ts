import { expect, it } from 'vitest';
import { formatRedpacketAmount } from './amounts';
import { resolveRedpacketCoverText } from './resolveRedpacketCoverText';
import { redpacketIdentityMatches } from './redpacketIdentity';
import { t } from '@/foundation/i18n/texts';

const address = 'AbCdEf0123456789aBcDeF0123456789abcdef01';

it.each([
  [`0x${address}`, address.toLowerCase(), true],
  ['6f1c8b1e-9d2a-4c3b-8e4f-0a1b2c3d4e5f', '6F1C8B1E9D2A4C3B8E4F0A1B2C3D4E5F', true],
  ['im-maya', 'im-leo', false],
  // Empty ids never match, not even each other.
  [' ', '', false],
])('"%s" and "%s" name one person: %s', (one, other, isSame) => {
  expect(redpacketIdentityMatches(one, other)).toBe(isSame);
});

it.each([
  ['0.003333333333333333', '0.003333'],
  ['0.000000001234', '0.0000000012'],
  ['12.5000', '12.5'],
  ['10', '10'],
  ['', '—'],
])('the amount "%s" reads %s', (amount, text) => {
  expect(formatRedpacketAmount(amount)).toBe(text);
});

it.each([
  [' 恭喜发财 ', 'Best wishes'],
  ['BEST wishes', 'Best wishes'],
  [' For lunch ', 'For lunch'],
])('the wish "%s" reads "%s" in English', (written, read) => {
  expect(resolveRedpacketCoverText(written, t)).toBe(read);
});
