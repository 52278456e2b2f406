import { expect, it } from 'vitest';
import {
  collectOfficialCommunityGroupIds,
  pickJoinedOfficialGroupId,
  resolveNewbieItemDisplayStatus,
} from './newbieRules';

const guide = (...groupIds: string[]) => ({ groupIds, title: '', hint: '', joinUrl: '' });
it.each([
  ['done', { newbieExpireTime: 1 }, 'done'],
  ['open', { newbieExpireTime: 1 }, 'expired'],
  ['open', { newbieExpireTime: 0 }, 'todo'],
  ['open', { newbieExpireTime: 1, newbieExpired: false }, 'todo'],
  ['expired', { newbieExpireTime: 0, newbieExpired: false }, 'expired'],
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
  const ids = collectOfficialCommunityGroupIds(newbie as never, 'en');
  expect(ids).toEqual(['g1', 'g2', 'g3']);
  expect(pickJoinedOfficialGroupId(ids, ['x', 'GROUPg3'])).toBe('g3');
});
