import { queryOptions } from '@tanstack/react-query';
import * as z from 'zod/mini';
import {
  anyRecord,
  id,
  listOf,
  transformed,
  maybeNumber,
  withAliases,
  readAs,
  text,
  textOrNumber,
} from '@/foundation/schemas/schemas';
import { GROUP_AVATAR_DEFAULT } from '@/foundation/ui/people/defaultPictures';
import { TYPES } from '@/platform/im/constants';
import { apiError, ApiError } from './apiError';
import { api } from './client';

export interface FoundGroup {
  id: string;
  name: string;
  avatar: string;
  memberCount: number | null;
  /** Takes no requests to join. */
  isClosed: boolean;
}

const CLOSED: readonly string[] = [TYPES.JOIN_OPTIONS_DISABLE_APPLY, '2'];

/** The service begins its keys with a capital or without. */
const foundGroup = transformed(
  withAliases(
    {
      groupId: ['GroupId'],
      name: ['Name'],
      faceUrl: ['FaceUrl'],
      memberCount: ['MemberCount'],
      joinOption: ['ApplyJoinOption', 'applyJoinOption', 'JoinOption'],
      errorCode: ['ErrorCode'],
    },
    z.object({
      groupId: id,
      name: text,
      faceUrl: text,
      memberCount: maybeNumber,
      joinOption: textOrNumber,
      errorCode: maybeNumber,
    }),
  ),
  ({ groupId, name, faceUrl, memberCount, joinOption, errorCode }): FoundGroup[] =>
    errorCode
      ? []
      : [
          {
            id: groupId,
            name: name || groupId,
            avatar: faceUrl || GROUP_AVATAR_DEFAULT,
            memberCount,
            isClosed: CLOSED.includes(joinOption),
          },
        ],
);

const groups = listOf(foundGroup);

/** The service answers with a list of groups, or with the one whose id was asked for. */
export const foundGroups = transformed(anyRecord, (answer) => {
  const found = answer.GroupInfo ?? answer.groupInfo ?? answer.group ?? answer;
  return (readAs(groups, Array.isArray(found) ? found : [found]) ?? []).flat();
});

const FAILED = 'searchJoinGroup.searchFailed';

const getGroupInfo = (groupId: string, signal: AbortSignal) =>
  api.get(`/api/im/group/${encodeURIComponent(groupId)}/info`, {
    read: foundGroups,
    signal,
    failed: FAILED,
  });

/** A word that is no group's name is asked for as an id, which the service may find malformed. */
const NOT_FOUND = new Set([400, 404, 10010]);
const noneWhenNotFound = (error: unknown): FoundGroup[] => {
  if (error instanceof ApiError && NOT_FOUND.has(error.code)) return [];
  throw error;
};

/** Where the search finds nothing, the keyword may be a group's id. */
async function searchGroups(typed: string, signal: AbortSignal): Promise<FoundGroup[]> {
  const keyword = typed.trim();
  if (!keyword) throw apiError(400, 'failure.noKeyword');
  try {
    const call = { query: { keyword }, read: foundGroups, signal, failed: FAILED } as const;
    return await api.get('/api/im/groups/search', call);
  } catch (error) {
    // Where no answer came, a second try may get through.
    const isAnswered = error instanceof ApiError && error.code !== 404;
    if (isAnswered || signal.aborted) throw error;
    return getGroupInfo(keyword, signal);
  }
}

export const foundGroupsQuery = (keyword: string) =>
  queryOptions({
    queryKey: ['groups', 'search', keyword],
    queryFn: ({ signal }) => searchGroups(keyword, signal).catch(noneWhenNotFound),
  });

/** The one group behind a code; null when there is none. */
export const groupByIdQuery = (groupID: string) =>
  queryOptions({
    queryKey: ['groups', 'byId', groupID],
    async queryFn({ signal }) {
      const found = await getGroupInfo(groupID, signal).catch(noneWhenNotFound);
      return found.find(({ id: found }) => found === groupID) ?? null;
    },
    staleTime: 0,
  });
