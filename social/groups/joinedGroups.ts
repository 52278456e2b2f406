import { queryOptions } from '@tanstack/react-query';
import { withIMAction } from '@/foundation/chat/chatService';
import { inNameOrder } from '@/social/contacts/contactSections';
import type { IMChat } from '@/platform/im/service/chat.types';

/** The groups that I am in, by their names. */
export const joinedGroupsQuery = queryOptions({
  queryKey: ['im', 'groups'],
  queryFn: async () => {
    const run = { actionName: 'GET_GROUP_LIST', run: (chat: IMChat) => chat.getGroupList() };
    const { groupList } = (await withIMAction(run)).data;
    return inNameOrder(groupList.map((group) => ({ ...group, name: group.name || group.groupID })));
  },
  staleTime: 0,
});
