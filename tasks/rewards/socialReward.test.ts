/*
 * Checks which toast a social reward produces and which dialog a post reward opens. The toast
 * module is mocked, so the cases read the props handed to showToast together with the returned
 * boolean. Time is faked because review notices are throttled by a timestamp that outlives a
 * single test.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { SocialTaskReward } from '@/foundation/api/social/reward';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { resolvePostRewardModalKind, showSocialRewardToast } from './socialReward';

vi.mock('@/foundation/ui/toasts/toasts');

const reward = (changes: Partial<SocialTaskReward>): SocialTaskReward => ({
  taskCode: 'like',
  status: 'credited',
  points: 5,
  todayCount: 1,
  dailyLimit: 10,
  ...changes,
});

beforeEach(() => {
  vi.useFakeTimers({ now: Date.now() });
  vi.clearAllMocks();
});

// Zero points and a lost reward stay silent. The last row shows that the designated title needs
// the follow action as well as the task code.
it.each([
  [undefined, 'like', undefined],
  [reward({}), 'like', { title: 'Liked', amount: '+5 points' }],
  [reward({ points: 0 }), 'like', undefined],
  [reward({ status: 'lost' }), 'comment', undefined],
  [
    reward({ taskCode: 'follow_designated', points: 20 }),
    'follow',
    { title: 'Official account followed', amount: '+20 points' },
  ],
  [reward({ taskCode: 'follow_designated' }), 'like', { title: 'Liked', amount: '+5 points' }],
] as const)('%j of a %s tells %j', (earned, action, told) => {
  expect(showSocialRewardToast(earned, action)).toBe(!!told);
  expect(vi.mocked(showToast).mock.calls.map(([toast]) => toast.props)).toEqual(told ? [told] : []);
});

it('tells of reviews at most every five seconds', () => {
  const waiting = reward({ status: 'review' });
  // The waits add up to 0, 3000 and 5000 ms: the second call is too early, the third lands exactly
  // on the limit and passes.
  const told = [0, 3000, 2000].map((later) => {
    vi.advanceTimersByTime(later);
    return showSocialRewardToast(waiting, 'like');
  });
  expect(told).toEqual([true, false, true]);
});

it.each([
  [{ won: true, points: 5 }, 'win'],
  [{ won: true, points: 0 }, 'none'],
  [{ won: false }, 'lose'],
  [{ status: 'lost', won: true }, 'lose'],
  [{ status: 'review', won: true }, 'none'],
  [{}, 'none'],
  [{ taskCode: 'like', won: true }, 'none'],
] as const)('a post with %j opens %s', (changes, kind) => {
  expect(resolvePostRewardModalKind(reward({ taskCode: 'post', ...changes }))).toBe(kind);
});
