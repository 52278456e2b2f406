import { queryOptions } from '@tanstack/react-query';
import { ApiError } from '@/foundation/api/apiError';
import { getGroupInfo, searchGroups } from '@/foundation/api/groups';
import {
  asFilledText,
  asIdText,
  asNumber,
  asRecord,
  type UnknownRecord,
} from '@/foundation/api/records';
import { failureOf } from '@/foundation/api/transport';
import { accessToken } from '@/foundation/session/accessToken';
import { GROUP_AVATAR_DEFAULT } from '@/foundation/ui/people/defaultPictures';
import { TYPES } from '@/platform/im/constants';

export interface FoundGroup {
  id: string;
  name: string;
  avatar: string;
  memberCount: number | undefined;
  /** Nobody can ask to join. */
  isClosed: boolean;
}

/** A word that is no group's name is asked for as an id, which the service may find malformed. */
const NOT_FOUND = new Set([400, 404, 10010]);

const CLOSED: readonly string[] = [TYPES.JOIN_OPTIONS_DISABLE_APPLY, '2'];

/** The service begins its keys with a capital or without. */
const pick = (record: UnknownRecord, key: string) =>
  record[key] ?? record[key.charAt(0).toLowerCase() + key.slice(1)];

/** The service answers with a list of groups, or with the one whose id was asked for. */
export function readFoundGroups(result: UnknownRecord): FoundGroup[] {
  const found = pick(result, 'GroupInfo') ?? result.group ?? result;
  const sent: unknown[] = Array.isArray(found) ? found : [found];
  return sent.map(asRecord).flatMap((group) => {
    const id = asFilledText(pick(group, 'GroupId'));
    if (!id || asNumber(pick(group, 'ErrorCode'))) return [];
    return {
      id,
      name: asFilledText(pick(group, 'Name')) ?? id,
      avatar: asFilledText(pick(group, 'FaceUrl')) ?? GROUP_AVATAR_DEFAULT,
      memberCount: asNumber(pick(group, 'MemberCount')),
      isClosed: CLOSED.includes(
        asIdText(pick(group, 'ApplyJoinOption') ?? pick(group, 'JoinOption')),
      ),
    };
  });
}

async function groupsOf(answer: Promise<UnknownRecord>): Promise<FoundGroup[]> {
  try {
    const result = await answer;
    const found = readFoundGroups(result);
    const code = asNumber(pick(result, 'ErrorCode'));
    if (found.length > 0 || !code) return found;
    const said = asFilledText(pick(result, 'ErrorInfo'));
    throw failureOf(code, result, 'searchJoinGroup.searchFailed', said);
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
