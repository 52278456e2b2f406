/*
 * Checks rules from across the task pages: amounts, countdowns, the check-in week, newcomer tasks,
 * ledger rows, settled sums, repeated presses and refresh times. The cases call plain functions
 * with made-up input, and `as never` lets them pass only part of a larger object. The countdown
 * cases freeze the clock; the refresh cases work from the real one.
 */
import { describe, expect, it, vi } from 'vitest';
import { ApiError } from '@/foundation/api/apiError';
import { untilNextDeadline } from '@/foundation/api/taskCenter/home';
import { t } from '@/foundation/i18n/texts';
import { buildHomeCheckinWeekDays } from '@/tasks/checkin/checkinWeek';
import {
  collectOfficialCommunityGroupIds,
  pickJoinedOfficialGroupId,
  resolveNewbieItemDisplayStatus,
} from '@/tasks/newbie/newbieRules';
import { buildLedgerRows, type LedgerTab } from '@/tasks/rewards/ledgerRows';
import { summarizePayouts } from '@/tasks/settlement/settlements';
import { formatTaskCenterAmount, formatBalance, wholePoints } from './amounts';
import { createIdempotentCall } from '@/foundation/api/idempotentCall';
import { formatTaskCenterCountdown } from './times';

it.each([
  ['1.500000', '1.5'],
  ['0.9999999', '0.999999'],
  ['0.0000001', '0'],
  ['123456789012345678901.5', '123456789012345678901.5'],
  ['-0.0000001', '0'],
  ['-3.20', '-3.2'],
  ['abc', 'abc'],
  ['', '0'],
  [undefined, '0'],
])('the amount %j shows as %s', (amount, shown) => {
  expect(formatTaskCenterAmount(amount)).toBe(shown);
});

it('groups digits, and lets nobody spend part of a point', () => {
  expect([formatBalance('-1234567.899'), formatBalance(1200)]).toEqual(['-1,234,567.89', '1,200']);
  expect(['10.6', '-3', 'x'].map(wholePoints)).toEqual([10, 0, 0]);
});

it.each([
  [30_000, '1m'],
  [3_600_000, '1h 0m'],
  [-1, undefined],
])('%i ms ahead counts down from %s', (ahead, shown) => {
  // With the clock frozen, the moment is built and read at the same instant, so -1 is past by
  // exactly one millisecond.
  vi.useFakeTimers({ now: 1_800_000_000_000 });
  expect(formatTaskCenterCountdown(new Date(Date.now() + ahead).toISOString())).toBe(shown);
  vi.useRealTimers();
});

describe('the week of check-ins', () => {
  const today = '2024-03-01';
  // Three days with the last one yesterday make today day 4; 2024 is a leap year, so 29 February
  // comes right before 1 March. A last check-in on the 28th leaves a gap, and the count starts
  // over at day 1.
  it.each([
    [
      { streakDays: 6, checkedInToday: true, lastCheckinDate: today },
      6,
      [15, 20, 20],
      'today_done',
    ],
    [
      { streakDays: 3, checkedInToday: false, lastCheckinDate: '2024-02-29' },
      4,
      [15, 15, 15, 20],
      'today_todo',
    ],
    [
      { streakDays: 3, checkedInToday: false, lastCheckinDate: '2024-02-28' },
      1,
      [10, 10, 10, 15],
      'today_todo',
    ],
    [{ streakDays: 0, checkedInToday: true, lastCheckinDate: null }, 1, [10], 'today_done'],
  ])('%j begins with day %i', (given, first, points, state) => {
    const week = buildHomeCheckinWeekDays({ ...given, today });
    expect(week[0]).toMatchObject({ dayNumber: first, state });
    expect(week.slice(0, points.length).map((day) => day.points)).toEqual(points);
    expect(week).toHaveLength(7);
  });
});

describe('somebody new', () => {
  const guide = (...groupIds: string[]) => ({ groupIds, title: '', hint: '', joinUrl: '' });
  // Done wins over a window that has passed. An expiry of 1 is a moment in 1970, thus over, while
  // 0 sets no deadline; `newbieExpired: false` overrules a passed time.
  it.each([
    ['done', { newbieExpireTime: 1 }, 'done'],
    ['open', { newbieExpireTime: 1 }, 'expired'],
    ['open', { newbieExpireTime: 0 }, 'todo'],
    ['open', { newbieExpireTime: 1, newbieExpired: false }, 'todo'],
  ])('a task that is %s in the window %j shows as %s', (status, window, shown) => {
    expect(resolveNewbieItemDisplayStatus(status, { newbieExpired: undefined, ...window })).toBe(
      shown,
    );
  });
  it('finds the community among the groups, however it is written', () => {
    const newbie = {
      communityGuides: { en: guide('g1', 'g2'), zh: guide('g3') },
      communityGuide: guide('g2'),
    };
    // g2 stands in two guides yet comes out once, and the groups of the other language count too.
    const ids = collectOfficialCommunityGroupIds(newbie as never, 'en');
    expect(ids).toEqual(['g1', 'g2', 'g3']);
    expect(pickJoinedOfficialGroupId(ids, ['x', 'GROUPg3'])).toBe('g3');
  });
});

describe('the ledger', () => {
  // The id is also the day of the month, so a higher id is a later entry; it must stay a single
  // digit to give a valid date.
  const entry = (id: string, delta: string, bizType: string, asset = '') => ({
    id,
    delta,
    bizType,
    asset,
    title: '',
    createdAt: `2026-03-0${id}T12:00:00Z`,
  });
  const ledgers = {
    points: [entry('1', '10', 'checkin'), entry('3', '-1000', 'exchange')],
    tokens: [entry('4', '1000', 'exchange', 'VORNA'), entry('5', '-12.3456789', 'payout', 'USDT')],
    orders: [
      { id: '3', pointsSpent: '1000', tokenAmount: '1', asset: 'VORNA', createdAt: '2026-03-03' },
    ],
  };
  it.each<[LedgerTab, string[]]>([
    ['all', ['-12.345678 USDT', '+1,000 VORNA', '-1,000 pts', '+10 pts']],
    ['income', ['+1,000 VORNA', '+10 pts']],
    ['redeem', ['+1,000 VORNA', '-1,000 pts → +1.00 VORNA']],
    ['settle', ['-12.345678 USDT']],
  ])('under "%s" shows %j', (tab, amounts) => {
    expect(buildLedgerRows(ledgers, tab, t, 'en').map(({ amountText }) => amountText)).toEqual(
      amounts,
    );
  });
  it('sums what was settled, token by token', () => {
    const payout = (id: string, delta: string, asset: string) => entry(id, delta, 'payout', asset);
    const entries = [
      entry('9', '-7', 'payout_lock', 'USDT'),
      payout('8', '-10', 'USDT'),
      payout('7', '-2.5', 'USDT'),
      payout('6', '-300', 'VORNA'),
    ];
    // The lock is the newest entry but counts for nothing here: the last payout is the one of 8
    // March, and USDT adds up as 10 + 2.5.
    expect(summarizePayouts(entries)).toEqual({
      lastDate: '03-08',
      lastAmount: '10 USDT',
      total: '12.5 USDT\n300 VORNA',
    });
  });
});

it('a press without an answer goes on with its key, every other begins anew', async () => {
  const press = createIdempotentCall();
  const keys: string[] = [];
  // Status 0 stands for no answer, so the second press must reuse the key, lest the same thing be
  // done twice. A refusal with 400 is an answer, and the press after it gets a new key.
  const answers: (Error | string)[] = [
    new ApiError(0, 'offline'),
    'done',
    new ApiError(400, 'refused'),
    'done',
  ];
  for (const answer of answers) {
    await press('60', async (key) => {
      keys.push(key);
      if (answer instanceof Error) throw answer;
      return answer;
    }).catch(() => undefined);
  }
  const [lost, again, refused, last] = keys;
  expect(again).toBe(lost);
  expect(new Set([again, refused, last]).size).toBe(3);
});

it('reads again when the next thing ends or opens', () => {
  const home = (newbieExpireTime: number, openableAt: string | null) =>
    untilNextDeadline({ newbie: { newbieExpireTime, openableAt } } as never);
  const soon = new Date(Date.now() + 120_000).toISOString();
  // The nearer of the two moments counts: two minutes rather than ten, with 250 ms of slack.
  expect(home(Date.now() + 600_000, soon)).toBeLessThanOrEqual(120_250);
  // Thirty days are 2,592,000,000 ms, more than the 2,147,483,647 a JavaScript timer can hold, so
  // the wait is capped.
  expect(home(Date.now() + 30 * 24 * 3_600_000, null)).toBe(2_147_000_000);
  expect(home(1, '2020-01-01')).toBe(false);
});
