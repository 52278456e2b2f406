import { expect, test } from 'vitest';
import { readAs } from '@/foundation/schemas/schemas';
import { foundGroups } from './foundGroups';

test.each([
  ['a list', { GroupInfo: [{ GroupId: 'a', ApplyJoinOption: 'DisableApply' }] }, [['a', true]]],
  ['one, in small letters', { group: { groupId: 'a', joinOption: 'FreeAccess' } }, [['a', false]]],
  ['an option as a number', { groupInfo: [{ groupId: 'a', applyJoinOption: 2 }] }, [['a', true]]],
  ['one that is gone', { GroupInfo: [{ GroupId: 'a', ErrorCode: 10010 }] }, []],
])('an answer with %s', (_case, answer, groups) => {
  expect(readAs(foundGroups, answer)?.map(({ id, isClosed }) => [id, isClosed])).toEqual(groups);
});
