import { queryOptions, useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { isGroupOwnerOrAdmin } from '@/chat/core/groupRoles';
import {
  subscribeIMReadyOrReconnect,
  listenToChat,
  withIMAction,
} from '@/foundation/chat/chatClient';
import { queryClient } from '@/foundation/query/queryClient';
import { EVENT, StoreName, TYPES } from '@/platform/im/constants';
import type { GroupApplication } from '@/platform/im/models/groups';
import type { IMMessage } from '@/platform/im/models/messages';

const GROUP_JOIN_APPLY_OPERATION_TYPES: ReadonlySet<number> = new Set([
  TYPES.GRP_NOTICE_JOIN_APPLICATION,
  TYPES.GRP_NOTICE_INVITE_APPLICATION,
]);

const isGroupJoinApplicationSystemNotice = (message: IMMessage): boolean =>
  message.type === TYPES.MSG_GRP_SYS_NOTICE &&
  GROUP_JOIN_APPLY_OPERATION_TYPES.has(message.payload.operationType);

/** Requests to join the groups that the user manages. */
export const groupApplicationsQuery = queryOptions({
  queryKey: ['groupApplications'],
  queryFn: () =>
    withIMAction({
      actionName: 'get-group-application-list',
      async run(chat) {
        const { data } = await chat.getGroupApplicationList();
        // Some services keep the requests that are answered.
        return data.applicationList.filter(({ handleStatus }) => !handleStatus);
      },
    }),
});

const readAgain = () =>
  void queryClient.invalidateQueries({ queryKey: groupApplicationsQuery.queryKey });

function followApplications(): () => void {
  // Requests that came while offline are not announced again, so the list is read anew.
  const stopWaiting = subscribeIMReadyOrReconnect(readAgain);
  const stopHearing = listenToChat({
    [EVENT.MESSAGE_RECEIVED]({ data }) {
      if (data.some(isGroupJoinApplicationSystemNotice)) readAgain();
    },
    // Another admin may have accepted a request.
    [EVENT.GROUP_MEMBER_UPDATED]: readAgain,
  });
  return () => {
    stopWaiting();
    stopHearing();
  };
}

/** The requests to join this group, for its admins; the last known ones while offline. */
export function useGroupApplications(groupID: string): readonly GroupApplication[] {
  const group = useEngineData(StoreName.GRP, 'currentGroup');
  const mayAnswer = group?.groupID === groupID && isGroupOwnerOrAdmin(group.selfInfo?.role);
  const { data } = useQuery({
    ...groupApplicationsQuery,
    enabled: mayAnswer,
    refetchOnMount: 'always',
  });
  useEffect(() => (mayAnswer ? followApplications() : undefined), [mayAnswer]);
  return mayAnswer && data ? data.filter((one) => one.groupID === groupID) : [];
}
