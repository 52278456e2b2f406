import { expect, test } from 'vitest';
import { inviteOutcome } from './inviteOutcome';

const none = {
  successUserIDList: [],
  failureUserIDList: [],
  existedUserIDList: [],
  overLimitUserIDList: [],
  memberList: [],
};

test.each([
  ['all over the limit', { overLimitUserIDList: ['a', 'b'] }, [0, 0, 2]],
  ['some in, one refuses', { successUserIDList: ['a'], failureUserIDList: ['b'] }, [1, 0, 1]],
  [
    'marked as waiting',
    {
      memberList: [
        { userID: 'a', result: 3 },
        { userID: 'b', result: 3 },
      ],
    },
    [0, 2, 0],
  ],
  ['not mentioned at all', { successUserIDList: ['a'] }, [1, 1, 0]],
  ['in the group before', { existedUserIDList: ['a', 'b'] }, [2, 0, 0]],
])('two people invited, %s', (_case, answer, [joined, waiting, refused]) => {
  expect(inviteOutcome({ ...none, ...answer }, 2)).toEqual({ joined, waiting, refused });
});
