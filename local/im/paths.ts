/*
 * Answers the HTTP requests of the app about friends and groups by passing them to the chat
 * service. A path finds out the caller through `gate`, checks the body with one of the forms where
 * there is one, calls `people` or `groups` and wraps the result in `ok`. Errors mostly go on to
 * the server's own handling; only closed friend requests and quitting a group that one has already
 * left are turned into ordinary answers. The capitalised field names are the form in which the app
 * reads these answers.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { inOneLine } from '@/local/accounts/personNames';
import { ok, Refusal } from '@/local/api/answers';
import { isOwnAddress } from '@/local/api/ownAddress';
import type { LocalContext } from '@/local/service';
import type { Group } from '@/platform/im/models/groups';
import type { FriendRequestOutcome } from './people/friends';
import { ImError, REFUSAL } from './imError';

const friendForm = z.object({
  friendUserId: z.string(),
  remark: z.string().max(200).default(''),
  addWording: z.string().max(500).default(''),
});
const settingsForm = z.object({
  allowViewMemberProfile: z.boolean().optional(),
  allowMemberContact: z.boolean().optional(),
  announcement: z
    .object({ content: z.string().max(5000), mentionAll: z.boolean().default(false) })
    .optional(),
});
/**
 * The steps for the name run in this order: a name of blanks is trimmed to nothing and then fails
 * `min(1)`. A picture must be at an address that `isOwnAddress` accepts.
 */
const profileForm = z.object({
  groupId: z.string(),
  name: z.string().trim().overwrite(inOneLine).min(1).max(200).optional(),
  faceUrl: z.string().max(2000).refine(isOwnAddress).optional(),
  introduction: z.string().max(1000).optional(),
  notification: z.string().max(1000).optional(),
});
const groupForm = z.object({ groupId: z.string() });

/** The app reads the outcome of a friend request from the one item. */
const friendResult = (ResultCode: number, ResultInfo = '') => ({
  ErrorCode: 0,
  ResultItem: [{ ResultCode, ResultInfo }],
});
/**
 * The record must name each outcome, so a new one in `FriendRequestOutcome` doesn't compile until
 * it has a code here.
 */
const FRIEND_CODES: Record<FriendRequestOutcome, number> = {
  added: 0,
  requested: 30539,
  alreadyFriends: 30515,
};
const NO_SUCH_ACCOUNT = 30003;
/**
 * Refusals that leave nothing to quit: the caller is out of the group, or the group is gone.
 */
const HAS_LEFT = new Set<number>([REFUSAL.notMember, REFUSAL.groupNotFound]);

/**
 * Only these fields go out, so a field added to `Group` stays inside until it is named here.
 */
const groupInfo = (group: Group) => ({
  GroupId: group.groupID,
  Name: group.name,
  FaceUrl: group.avatar,
  MemberCount: group.memberCount,
  ApplyJoinOption: group.joinOption,
  Type: group.type,
});

/** The HTTP paths of the chat service, which find out the caller; its own rules decide. */
export function registerImPaths(server: FastifyInstance, { im, accounts, gate }: LocalContext) {
  const { groups, people } = im;
  // The chat knows people by `imUserId`, not by the id of their account.
  const userOf = (request: FastifyRequest) => gate.requireAccount(request).imUserId;

  server.get('/api/im/usersig', (request) => ok(gate.credentials(request)));

  server.post('/api/im/friend/add', (request) => {
    const user = userOf(request);
    const { friendUserId, remark, addWording } = friendForm.parse(request.body);
    // A deleted account gets the same answer as one that never was. The request still succeeds,
    // with `ErrorCode` 0, and the reason stands in the `ResultCode` of the item.
    const friend = accounts.byAnyId(friendUserId);
    if (!friend || friend.status === 'deleted')
      return ok(friendResult(NO_SUCH_ACCOUNT, 'There is no such account'));
    try {
      const outcome = people.requestFriend(user, friend.imUserId, { remark, wording: addWording });
      return ok(friendResult(FRIEND_CODES[outcome]));
    } catch (error) {
      // Closed requests are an outcome that the app can show. Other refusals, such as being
      // blocked, are thrown on.
      if (!(error instanceof ImError) || error.code !== REFUSAL.requestsClosed) throw error;
      return ok(friendResult(error.code, error.message));
    }
  });

  interface OfGroup {
    Params: { id: string };
  }
  server.get<OfGroup>('/api/im/group/:id/info', (request) =>
    ok({ ErrorCode: 0, GroupInfo: groupInfo(groups.get(userOf(request), request.params.id)) }),
  );
  server.get<OfGroup>('/api/im/group/:id/settings', (request) =>
    ok(groups.settings(userOf(request), request.params.id)),
  );
  server.patch<OfGroup>('/api/im/group/:id/settings', (request) =>
    ok(groups.changeSettings(userOf(request), request.params.id, settingsForm.parse(request.body))),
  );
  // No match is a 404 and not an empty list. A missing keyword is searched as an empty one.
  server.get<{ Querystring: { keyword?: string } }>('/api/im/groups/search', (request) => {
    const found = groups.find(userOf(request), request.query.keyword ?? '');
    if (found.length === 0) throw new Refusal(404, 'No group found');
    return ok({ ErrorCode: 0, GroupInfo: found.map(groupInfo) });
  });
  server.put('/api/im/group/profile', (request) => {
    const { groupId, faceUrl, ...fields } = profileForm.parse(request.body);
    // `fields` can hold only name, introduction and notification, so spreading it last can't
    // replace the group or the picture. A field that wasn't sent is undefined.
    groups.update(userOf(request), { groupID: groupId, avatar: faceUrl, ...fields });
    return ok(null);
  });
  server.post('/api/im/group/join', (request) => {
    const { status } = groups.join(userOf(request), groupForm.parse(request.body).groupId);
    return ok({ status });
  });
  // Quitting twice gives the same answer both times. An invalid body is no `ImError`, so it is
  // still thrown.
  server.post('/api/im/group/quit', (request) => {
    try {
      groups.quit(userOf(request), groupForm.parse(request.body).groupId);
    } catch (error) {
      // Phones quit over their chat connection first, so they may have left already.
      if (!(error instanceof ImError) || !HAS_LEFT.has(error.code)) throw error;
    }
    return ok({ ErrorCode: 0 });
  });
  // Unlike quitting, this swallows no error: dismissing a group that `dismiss` refuses is
  // reported.
  server.post('/api/im/group/dismiss', (request) => {
    groups.dismiss(userOf(request), groupForm.parse(request.body).groupId);
    return ok({ ErrorCode: 0 });
  });
}
