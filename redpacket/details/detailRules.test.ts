import { expect, it } from 'vitest';
import type { RedpacketDetailRecord, RedpacketClaim } from '@/foundation/api/redpackets';
import { t, textsIn } from '@/foundation/i18n/texts';
import { envelopeLine } from '@/redpacket/opening/envelopeLine';
import {
  resolveRedpacketClaimUiState,
  type ClaimAttempt,
  type RedpacketClaimUiState,
} from '@/redpacket/opening/redpacketClaimUiState';
import { withNames } from './claimers';
import {
  giverLines,
  shouldHideExclusiveClaimAmount,
  listedClaims,
  canViewExclusiveClaimDetail,
  progressLine,
} from './detailRules';

const packet: RedpacketDetailRecord = {
  redpacketId: 'r',
  status: 'funded',
  type: 'lucky',
  symbol: 'MDW',
  totalAmount: '1.5',
  perAmount: '',
  createdAt: '2026-01-01T12:00:00Z',
  count: 3,
  claimedCount: 0,
  coverText: '',
  creatorId: 'im-maya',
  creatorNickname: 'Maya',
  chatId: '',
  chatType: 'group',
  targetUserId: '',
  targetUserNickname: '',
  refundAmount: '',
  expiresAt: 0,
  claims: [],
};
const claim = (
  userId: string,
  amount: string,
  time: string,
  status: RedpacketClaim['status'] = 'success',
): RedpacketClaim => {
  const claimedAt = `2026-01-01T12:${time}Z`;
  return { claimId: userId, userId, nickname: userId, amount, status, claimedAt };
};
const clock = (time: number) => new Date(time).toISOString().slice(11, 16);
const [maya, leo, tom] = [['im-maya'], ['im-leo', '100002'], ['im-tom']];
const forLeo = {
  type: 'exclusive',
  count: 1,
  targetUserId: '100002',
  targetUserNickname: 'Leo',
} as const;
const c2c = { chatType: 'c2c', type: 'average', count: 1 } as const;

it.each<[Partial<RedpacketDetailRecord>, string[], boolean, string]>([
  [{ claimedCount: 1 }, maya, true, 'Lucky red packet · 1/3 claimed'],
  [{ status: 'completed' }, tom, false, 'All claimed'],
  [{ status: 'refunded' }, tom, false, 'Expired'],
  [c2c, leo, true, 'Red packet'],
  [c2c, maya, false, 'You sent this red packet. View claim details below.'],
  [forLeo, leo, true, 'Exclusive · 0/1 claimed'],
  [forLeo, tom, false, 'Only Leo can claim'],
  [forLeo, maya, false, 'You sent an exclusive red packet to Leo'],
  [{ ...forLeo, status: 'expired' }, leo, false, 'This exclusive red packet has expired'],
])('%o for %j: may open %s, "%s"', (facts, ids, canOpen, line) => {
  const shown = { ...packet, ...facts };
  expect(envelopeLine(shown, ids, t)).toBe(line);
  const idle = { attempt: null, isReading: false, hasWallet: true };
  expect(resolveRedpacketClaimUiState({ packet: shown, ids, ...idle })).toBe(
    canOpen ? 'ready' : 'closed',
  );
});

const share = { amount: '1', symbol: 'MDW', isPaid: true };
it.each<
  [RedpacketClaimUiState, ClaimAttempt, Partial<RedpacketDetailRecord> | undefined, boolean?]
>([
  ['reading', null, undefined, true],
  ['unread', null, undefined],
  ['opening', 'running', {}],
  ['won', share, { claims: [claim('im-leo', '1', '01:00', 'pending')] }],
  ['taken', null, { claims: [claim('im-leo', '1', '01:00', 'pending')] }],
  ['failed', null, { claims: [claim('im-leo', '1', '01:00', 'failed')] }],
  ['failed', 'failed', {}],
  ['closed', 'failed', { status: 'completed' }],
  ['forbidden', 'forbidden', {}],
  ['noWallet', 'noWallet', {}],
])('is %s after %j, with %j', (step, attempt, facts, isReading = false) => {
  const shown = facts && { ...packet, ...facts };
  const asked = { packet: shown, ids: leo, isReading, attempt, hasWallet: false };
  expect(resolveRedpacketClaimUiState(asked)).toBe(step);
});

it.each<[string, Partial<RedpacketDetailRecord>, string]>([
  ['some arrive', { claims: [claim('a', '1', '01:00', 'pending')] }, '0/3 claimed · 1 arriving'],
  [
    'all gone at once',
    { status: 'completed', claims: [claim('a', '1', '00:10'), claim('b', '1', '00:42.4')] },
    '2/3 claimed · 3 red packets, gone in 42s',
  ],
  [
    'all gone after a while',
    { status: 'completed', claims: [claim('a', '1', '02:40')] },
    '1/3 claimed · 3 red packets, gone in 3 min',
  ],
  [
    'between two',
    { ...c2c, status: 'completed', claims: [claim('a', '1', '05:00')] },
    'Claimed at 12:05',
  ],
])('%s: %o reads "%s"', (_what, facts, line) => {
  expect(progressLine({ ...packet, ...facts }, t, clock)).toBe(line);
});

it('lists the luckiest first, what arrives last, and nothing that failed', () => {
  const claims = [
    claim('a', '0.2', '01:00'),
    claim('b', '0.1', '01:00', 'pending'),
    claim('c', '0.9', '02:00', 'failed'),
    claim('d', '0.4', '03:00'),
  ];
  const order = (type: RedpacketDetailRecord['type']) =>
    listedClaims({ ...packet, type, claims }).map(({ userId }) => userId);
  expect([order('lucky'), order('average')]).toEqual([
    ['d', 'a', 'b'],
    ['a', 'd', 'b'],
  ]);
});

it('names who has opened it, whatever the claim says', () => {
  const people = new Map([['im-tom', { name: 'Tom' }]]);
  const claims = ['', 'Leo', 'Deleted account'].map((nickname) => ({
    ...claim('im-tom', '0.1', '01:00'),
    nickname,
  }));
  const named = withNames({ ...packet, claims }, people, textsIn('zh'));
  expect(named.claims.map(({ nickname }) => nickname)).toEqual(['Tom', 'Leo', '已注销账号']);
});

it('tells its giver alone how it was shared and what came back', () => {
  const average = { ...packet, type: 'average', status: 'refunded', refundAmount: '0.5' } as const;
  const lines = ['Fixed shares · 0.50 MDW × 3', '0.5 MDW refunded (unclaimed remainder)'];
  expect([giverLines(average, maya, t), giverLines(average, tom, t)]).toEqual([lines, []]);
  const tiny = { ...average, totalAmount: '0.0000001', refundAmount: '' };
  expect(giverLines(tiny, maya, t)).toEqual(['Fixed shares · 0.000000033 MDW × 3']);
});

it('keeps what lies in one for somebody else to them until it is open', () => {
  const expired = { ...packet, ...forLeo, status: 'refunded' };
  expect(shouldHideExclusiveClaimAmount({ ...packet, ...forLeo }, tom)).toBe(true);
  expect(shouldHideExclusiveClaimAmount({ ...packet, ...forLeo }, leo)).toBe(false);
  expect([tom, leo, maya].map((ids) => canViewExclusiveClaimDetail(expired, ids))).toEqual([
    false,
    true,
    true,
  ]);
  expect(canViewExclusiveClaimDetail({ ...expired, claimedCount: 1 }, tom)).toBe(true);
});
