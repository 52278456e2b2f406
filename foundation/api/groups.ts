import { queryOptions } from '@tanstack/react-query';
import { accessToken } from '@/foundation/session/accessToken';
import { apiError, ApiError } from './apiError';
import { appHeaders } from './headers';
import { asFilledText, asNumber, asRecord, type UnknownRecord } from './records';
import {
  appRequest,
  failureOf,
  formatNetworkRequestError,
  imRequest,
  resultOf,
  sendJson,
} from './transport';

const groupPath = (groupId: string, what: string) =>
  `/api/im/group/${encodeURIComponent(groupId)}/${what}`;

export interface FriendRequest {
  friendUserId: string;
  source: string;
  remark: string;
  addWording: string;
}

export type FriendRequestOutcome =
  'friends' | 'alreadyFriends' | 'requested' | 'refused' | 'failed';

const FRIEND_OUTCOMES: Partial<Record<number, FriendRequestOutcome>> = {
  0: 'friends',
  30014: 'refused',
  30515: 'alreadyFriends',
  30539: 'requested',
};

/** An answer can carry a refusal though the call itself went well. */
export async function addImFriend(
  token: string,
  request: FriendRequest,
): Promise<FriendRequestOutcome> {
  const options = { method: 'POST', body: request } as const;
  const { ResultItem } = asRecord(await imRequest(token, '/api/im/friend/add', options));
  const [item] = Array.isArray(ResultItem) ? ResultItem : [];
  return FRIEND_OUTCOMES[asNumber(asRecord(item).ResultCode) ?? -1] ?? 'failed';
}

export const getGroupInfo = (token: string, groupId: string) =>
  appRequest(token, groupPath(groupId, 'info'), 'failure.groupInfo');

export interface GroupAnnouncement {
  content: string;
  mentionAll: boolean;
  updatedAt: string;
  updatedBy: string;
}

export interface GroupSettings {
  allowViewMemberProfile: boolean;
  allowMemberContact: boolean;
  announcement: GroupAnnouncement | null;
}

/** What a group does not forbid is allowed. */
function readGroupSettings(record: UnknownRecord): GroupSettings {
  const announcement = asRecord(record.announcement);
  const content = asFilledText(announcement.content);
  return {
    allowViewMemberProfile: record.allowViewMemberProfile !== false,
    allowMemberContact: record.allowMemberContact !== false,
    announcement: content
      ? {
          content,
          mentionAll: announcement.mentionAll === true,
          updatedAt: asFilledText(announcement.updatedAt) ?? '',
          updatedBy: asFilledText(announcement.updatedBy) ?? '',
        }
      : null,
  };
}

export async function getGroupSettings(token: string, groupId: string): Promise<GroupSettings> {
  return readGroupSettings(
    await appRequest(token, groupPath(groupId, 'settings'), 'failure.groupSettings'),
  );
}

export const groupSettingsQuery = (groupID: string) =>
  queryOptions({
    queryKey: ['group', groupID, 'settings'],
    queryFn: () => getGroupSettings(accessToken(), groupID),
  });

export interface GroupSettingsPatch {
  allowViewMemberProfile?: boolean;
  allowMemberContact?: boolean;
  announcement?: { content: string; mentionAll: boolean };
}

export async function updateGroupSettings(
  token: string,
  groupId: string,
  patch: GroupSettingsPatch,
): Promise<GroupSettings> {
  const options = { method: 'PATCH', body: patch } as const;
  return readGroupSettings(
    await appRequest(token, groupPath(groupId, 'settings'), 'failure.updateGroupSettings', options),
  );
}

export async function updateGroupProfile(token: string, request: object): Promise<void> {
  await appRequest(token, '/api/im/group/profile', 'failure.updateGroupProfile', {
    method: 'PUT',
    body: request,
  });
}

export const joinGroup = (token: string, groupId: string) =>
  appRequest(token, '/api/im/group/join', 'failure.joinGroup', {
    method: 'POST',
    body: { groupId },
  });

export const quitGroup = (token: string, groupId: string) =>
  appRequest(token, '/api/im/group/quit', 'failure.quitGroup', {
    method: 'POST',
    body: { groupId },
  });

export async function dismissGroup(token: string, groupId: string): Promise<void> {
  const path = '/api/im/group/dismiss';
  const options = { method: 'POST', body: { groupId } } as const;
  const result = await appRequest(token, path, 'failure.dismissGroup', options).catch(
    (error: unknown) => {
      throw error instanceof ApiError ? error : formatNetworkRequestError(path, error);
    },
  );
  const code = asNumber(result.ErrorCode);
  if (code) throw failureOf(code, result, 'failure.dismissGroup', asFilledText(result.ErrorInfo));
}

/** Where the search finds nothing, the keyword may be a group's id. */
export async function searchGroups(token: string, keyword: string): Promise<UnknownRecord> {
  const wanted = keyword.trim();
  if (!wanted) throw apiError(400, 'failure.noKeyword');
  const path = `/api/im/groups/search?keyword=${encodeURIComponent(wanted)}`;
  try {
    const answer = await sendJson(path, { headers: appHeaders(token) });
    const isNothingFound = answer.status === 404 || answer.body.code === 404;
    return isNothingFound
      ? await getGroupInfo(token, wanted)
      : resultOf(answer, 'failure.searchGroups');
  } catch (error) {
    if (error instanceof ApiError) throw error;
    // No answer came; a second try may get through.
    return getGroupInfo(token, wanted).catch(() => {
      const isOffline = /network request failed|failed to fetch/i.test(String(error));
      throw isOffline ? apiError(0, 'failure.offline') : error;
    });
  }
}
