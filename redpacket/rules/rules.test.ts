import { expect, it } from 'vitest';
import { redpacket, type RedpacketDetailRecord } from '@/foundation/api/redpackets';
import { readAs } from '@/foundation/schemas/schemas';
import { formatRedpacketAmount } from './amounts';
import { completeRedpacket } from './completeRedpacket';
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

const share = (amount: string, status = 'success') => ({
  claimId: amount,
  userId: 'x',
  amount,
  status,
});
const leo = { targetUserId: '100002', targetUserNickname: 'Leo' };
const maya = { creatorId: 'im-maya', creatorNickname: 'Maya', symbol: 'MDW' };
const tom = { creatorId: 'im-tom', creatorNickname: 'Tom', symbol: 'HBR' };

it.each<[string, object, Partial<RedpacketDetailRecord>, Partial<RedpacketDetailRecord>]>([
  ['its chat', {}, { chatType: 'group' }, { chatType: 'group' }],
  ['its own chat first', { chatType: 'c2c' }, { chatType: 'group' }, { chatType: 'c2c' }],
  ['whom it is for', { type: 'exclusive' }, leo, leo],
  ['an id, no name', { targetUserId: 'Leo', targetUserNickname: 'Leo' }, leo, leo],
  ['a target', { targetUserId: '100002' }, {}, { type: 'exclusive' }],
  ['who gave it', {}, maya, maya],
  ['its own giver first', maya, tom, maya],
  ['that it is empty', { claimedCount: 3 }, {}, { status: 'completed' }],
  [
    'what came back',
    { status: 'expired', claimedCount: 2, claims: [share('0.3'), share('0.2')] },
    {},
    { refundAmount: '0.5' },
  ],
  // The card has the reader's own share only.
  ["nothing it can't know", { status: 'expired', claimedCount: 2 }, {}, { refundAmount: '' }],
])('a red packet takes %s from its card, or works it out', (_what, sent, known, facts) => {
  const packet = readAs(redpacket, { redpacketId: 'r', totalAmount: '1', count: 3, ...sent });
  expect(completeRedpacket(packet as RedpacketDetailRecord, known)).toMatchObject(facts);
});

it.each([
  [{ count: 1, type: 'lucky' }, '10'],
  [{ count: 3, type: 'average' }, '3.333333'],
  [{ count: 3, type: 'lucky' }, '—'],
])('a share without an amount, in %j, reads "%s"', (sent, text) => {
  const all = { redpacketId: 'r', totalAmount: '10', claimedCount: 1, claims: [share('')] };
  const claims = [{ ...share(''), claimId: 'c' }];
  const packet = readAs(redpacket, { ...all, claims, ...sent }) as RedpacketDetailRecord;
  expect(formatRedpacketAmount(completeRedpacket(packet).claims[0]?.amount ?? '')).toBe(text);
});
