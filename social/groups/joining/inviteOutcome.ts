import type { ServiceCalls } from '@/platform/im/protocol';

type Answer = ServiceCalls['addMembers']['result'];

/** How an invitation that needs an admin's word is marked. */
const WAITS = 3;

export interface InviteOutcome {
  joined: number;
  waiting: number;
  /** They take no invitations, or there is no room for them. */
  refused: number;
}

/** What has become of everybody who was invited; whoever was in the group already is in it. */
export function inviteOutcome(answer: Answer, asked: number): InviteOutcome {
  const { successUserIDList, existedUserIDList, failureUserIDList, overLimitUserIDList } = answer;
  const joined = successUserIDList.length + existedUserIDList.length;
  const refused = failureUserIDList.length + overLimitUserIDList.length;
  const marked = answer.memberList.filter(({ result }) => result === WAITS).length;
  return { joined, refused, waiting: Math.max(marked, asked - joined - refused) };
}
