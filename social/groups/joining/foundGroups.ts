import { queryOptions } from '@tanstack/react-query';
import { ApiError } from '@/foundation/api/apiError';
import { getGroupInfo, searchGroups } from '@/foundation/api/groups';
import { asFilledText, asNumber, asRecord, type UnknownRecord } from '@/foundation/api/records';
import { accessToken } from '@/foundation/session/accessToken';
import { GROUP_AVATAR_DEFAULT } from '@/foundation/ui/people/defaultPictures';

export interface FoundGroup {
  id: string;
  name: string;
  avatar: string;
  memberCount: number | undefined;
  joinOption: string;
}

/** A word that is no group's name is asked for as an id, which the service may find malformed. */
const NOT_FOUND = new Set([400, 404, 10010]);

/** The service answers with a list of groups, or with the one whose id was asked for. */
export function readFoundGroups(result: UnknownRecord): FoundGroup[] {
  const { GroupInfo } = result;
  const sent: unknown[] = Array.isArray(GroupInfo) ? GroupInfo : [GroupInfo ?? result];
  return sent.map(asRecord).flatMap((group) => {
    const id = asFilledText(group.GroupId);
    if (!id || asNumber(group.ErrorCode)) return [];
    return {
      id,
      name: asFilledText(group.Name) ?? id,
      avatar: asFilledText(group.FaceUrl) ?? GROUP_AVATAR_DEFAULT,
      memberCount: asNumber(group.MemberCount),
      joinOption: asFilledText(group.ApplyJoinOption) ?? '',
    };
  });
}

async function groupsOf(answer: Promise<UnknownRecord>): Promise<FoundGroup[]> {
  try {
    return readFoundGroups(await answer);
  } catch (error) {
    if (error instanceof ApiError && NOT_FOUND.has(error.code)) return [];
    throw error;
  }
}

export const foundGroupsQuery = (keyword: string) =>
  queryOptions({
    queryKey: ['groups', 'search', keyword],
    queryFn: () => groupsOf(searchGroups(accessToken(), keyword)),
  });

/** The one group behind a code; null when there is none. */
export const groupByIdQuery = (groupID: string) =>
  queryOptions({
    queryKey: ['groups', 'byId', groupID],
    queryFn: async () => {
      const found = await groupsOf(getGroupInfo(accessToken(), groupID));
      return found.find(({ id }) => id === groupID) ?? null;
    },
    staleTime: 0,
  });
