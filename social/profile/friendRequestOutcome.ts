import { ApiError } from '@/foundation/api/apiError';
import type { FriendRequestOutcome } from '@/foundation/api/groups';
import { errorReason } from '@/foundation/errors/errorReason';
import { TimeoutError } from '@/foundation/flow/withTimeout';
import { ChatError } from '@/platform/im/client/chatError';

export type AddFriendOutcome = FriendRequestOutcome | 'unknownAccount' | 'timeout' | 'failed';

const OUTCOME_BY_CODE: Partial<Record<number, AddFriendOutcome>> = {
  30003: 'unknownAccount',
  30014: 'refused',
  30515: 'alreadyFriends',
  30539: 'requested',
};

const UNKNOWN = /Err_SNS_Invalid_To_Account/i;
const REFUSED =
  /AllowType|DenyAny|(refuses|denies|declines|not allow\w*) .*friend|拒绝.*(好友|添加)/i;
const FRIENDS = /already (\w+ )?friends|friend(ship)? already exists|已(经)?是好友/i;
const REQUESTED = /request (\w+ )*(sent|pending)|already sent|已发送|等待验证/i;
const FAILED =
  /\b(not|no|never|cannot|unable|too many|limit\w*|fail\w*|error)\b|n['’]t\b|[未无不]|失败|上限|过多/i;

/** What a service means that sends words alone. A failure must never read as a request on its way. */
function outcomeOfWords(words: string): AddFriendOutcome {
  if (UNKNOWN.test(words)) return 'unknownAccount';
  if (REFUSED.test(words)) return 'refused';
  if (FRIENDS.test(words)) return 'alreadyFriends';
  return REQUESTED.test(words) && !FAILED.test(words) ? 'requested' : 'failed';
}

/** A refusal may come as an answer or as an error; its code has the reason, else its words. */
export function outcomeOfError(error: unknown): AddFriendOutcome {
  if (error instanceof TimeoutError || errorReason(error) === 'unconfirmed') return 'timeout';
  const isRefusal = error instanceof ApiError || error instanceof ChatError;
  const known = isRefusal && OUTCOME_BY_CODE[error.code];
  if (known) return known;
  const isWorded = error instanceof ApiError && error.reason === 'refused';
  return isWorded ? outcomeOfWords(error.serverText ?? '') : 'failed';
}
