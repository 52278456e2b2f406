import type { ServiceCalls } from '@/platform/im/protocol';

type Answer = ServiceCalls['addMembers']['result'];

/** The status of an invitation that an admin has to approve. */
const WAITS = 3;

export interface InviteOutcome {
  joined: number;
  waiting: number;
  /** People who take no invitations, and those for whom the group has no room. */
  refused: number;
}

/** The numbers of people who have joined, wait or were refused. Those who were members already count as joined. */
export function inviteOutcome(answer: Answer, asked: number): InviteOutcome {
  const { successUserIDList, existedUserIDList, failureUserIDList, overLimitUserIDList } = answer;
  const joined = successUserIDList.length + existedUserIDList.length;
  const refused = failureUserIDList.length + overLimitUserIDList.length;
  const marked = answer.memberList.filter(({ result }) => result === WAITS).length;
  return { joined, refused, waiting: Math.max(marked, asked - joined - refused) };
}
