import { queryOptions } from '@tanstack/react-query';
import { withIMAction } from '@/foundation/chat/chatClient';
import type { GroupMember } from '@/platform/im/models/groups';

export interface GroupMemberOption {
  userId: string;
  displayName: string;
  avatarUrl?: string;
}

const PAGE = 200;

/** All members but the user, each once, sorted by name. */
export function groupMemberOptions(
  members: readonly GroupMember[],
  myUserID: string,
): GroupMemberOption[] {
  const others = new Map<string, GroupMemberOption>();
  for (const { userID, nick, nameCard, avatar } of members) {
    const key = userID.toLowerCase();
    // When somebody joins while the pages load, another member stands on two of them.
    if (userID === myUserID || others.has(key)) continue;
    const displayName = nick.trim() || nameCard.trim() || userID;
    others.set(key, { userId: userID, displayName, ...(avatar && { avatarUrl: avatar }) });
  }
  return [...others.values()].sort((a, b) => a.displayName.localeCompare(b.displayName, 'zh-CN'));
}

/** The people to choose from in any of my groups; the group that is open stays the open one. */
export const groupMemberOptionsQuery = (groupID: string) =>
  queryOptions({
    queryKey: ['group', groupID, 'memberOptions'],
    queryFn: () =>
      withIMAction({
        actionName: 'get-group-members',
        async run(chat) {
          const members: GroupMember[] = [];
          for (let isCompleted = false; !isCompleted;) {
            const request = { groupID, count: PAGE, offset: members.length };
            const { data } = await chat.getGroupMemberList(request);
            members.push(...data.memberList);
            isCompleted = data.isCompleted || data.memberList.length === 0;
          }
          return groupMemberOptions(members, chat.getMyUserID());
        },
      }),
    staleTime: 0,
  });
