import { expect, it } from 'vitest';
import { ApiError } from '@/foundation/api/apiError';
import { outcomeOfError } from './friendRequestOutcome';

it.each([
  [30539, 'anything', 'requested'],
  [30001, 'The request is pending', 'requested'],
  [-1, 'Friend request already sent', 'requested'],
  [400, 'You are already friends', 'alreadyFriends'],
  [400, '对方已是好友，无需重复添加', 'alreadyFriends'],
  [400, 'Too many requests are pending', 'failed'],
  [400, 'The request could not be sent', 'failed'],
  [400, '好友申请未发送', 'failed'],
  [400, 'This friend does not exist', 'failed'],
  [403, '对方拒绝任何人添加好友', 'refused'],
  [403, 'Your account is not allowed to do this', 'failed'],
])('a refusal with code %d and the words "%s" means: %s', (code, serverText, meant) => {
  const error = new ApiError(code, serverText, { serverText, reason: 'refused' });
  expect(outcomeOfError(error)).toBe(meant);
});
