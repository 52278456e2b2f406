import { afterAll, beforeAll, expect, it } from 'vitest';
import type { Account } from '@/local/accounts/accounts';
import { startTestServices } from '@/local/testServices';

interface Person {
  account: Account;
  token: string;
}
interface Answer {
  status: number;
  body: { message?: unknown; errorCode?: string; appealToken?: string; data?: unknown };
}

let services: Awaited<ReturnType<typeof startTestServices>>;
let count = 0;

beforeAll(async () => {
  services = await startTestServices();
});
afterAll(async () => {
  await control('clock', { aheadMs: 0 });
  await services.end();
});

function join(): Person {
  const { accounts, gate } = services.context;
  const account = accounts.create({ name: `Person ${++count}` });
  return { account, token: gate.signIn(account).access_token };
}

async function ask(path: string, headers: Record<string, string>, body?: object): Promise<Answer> {
  const response = await fetch(services.settings.apiOrigin + path, {
    method: body ? 'POST' : 'GET',
    headers: { ...headers, ...(body && { 'Content-Type': 'application/json' }) },
    body: body && JSON.stringify(body),
  });
  return { status: response.status, body: (await response.json()) as Answer['body'] };
}
const as = ({ token }: Person, path: string, body?: object) =>
  ask(path, { Authorization: `Bearer ${token}` }, body);
const control = async (path: string, body: object = {}) =>
  (await ask(`/control/${path}`, {}, body)).body as Record<string, unknown>;

const punish = async ({ account }: Person, penalty: string) =>
  (await control(`accounts/${account.id}/penalty`, { penalty, reason: 'spam' })).violationId;
const appeal = (who: Person, violationId: unknown, reason = 'It was not me') =>
  as(who, '/api/ugc/appeals', { violationId, reason });
const post = async (who: Person) => (await as(who, '/api/social/posts', { body: 'Hello' })).status;
const write =
  ({ account }: Person, to: Person) =>
  () =>
    services.context.im.requireCanWrite(account.imUserId, { user: to.account.imUserId });
const noticesOf = ({ account }: Person) =>
  services.context.im
    .as(account.imUserId, 'getMessages', { conversationID: 'C2Cadministrator' })
    .messageList.map(({ payload }) => JSON.parse((payload as { data: string }).data) as object);

it('a report counts once, until it is decided; both sides hear of the outcome', async () => {
  const [reporter, target] = [join(), join()];
  const report = { targetImUserId: target.account.imUserId, reason: 'scam' };
  const first = (await as(reporter, '/api/ugc/reports', report)).body.data as { id: number };
  const again = await as(reporter, '/api/ugc/reports', { ...report, reason: 'other' });
  expect(again.body.data).toEqual({ id: first.id, deduped: true });

  await control(`reports/${first.id}`, { penalty: 'warning' });
  expect(noticesOf(reporter)).toMatchObject([{ kind: 'report_outcome', outcome: 'actioned' }]);
  expect(noticesOf(target)).toMatchObject([
    { kind: 'report_target', penaltyAction: 'warn', reportId: first.id, canAppeal: true },
  ]);
  const later = await as(reporter, '/api/ugc/reports', report);
  expect(later.body.data).toMatchObject({ deduped: false });
});

it('nobody hears of a penalty that reaches nobody', async () => {
  const reporter = join();
  const report = { targetImUserId: 'nobody_here', reason: 'spam' };
  const { id } = (await as(reporter, '/api/ugc/reports', report)).body.data as { id: number };
  expect(await control(`reports/${id}`, { penalty: 'warning' })).toMatchObject({ code: 404 });
  expect(noticesOf(reporter)).toEqual([]);
});

it('a post is hidden from whoever reports it, and its author alone answers for it', async () => {
  const [reporter, author, other] = [join(), join(), join()];
  const { data } = (await as(author, '/api/social/posts', { body: 'Hello' })).body;
  const { id } = data as { id: string };
  const about = ({ account }: Person) => ({
    targetImUserId: account.imUserId,
    targetType: 'post',
    targetPostId: id,
    reason: 'spam',
  });
  expect((await as(reporter, '/api/ugc/reports', about(other))).status).toBe(400);
  const filed = (await as(reporter, '/api/ugc/reports', about(author))).body.data as { id: number };
  const postsOf = `/api/social/users/${author.account.imUserId}/posts`;
  const seenBy = async (who: Person) =>
    ((await as(who, postsOf)).body.data as { items: unknown[] }).items.length;
  expect([await seenBy(reporter), await seenBy(other)]).toEqual([0, 1]);
  // A link still leads whoever reported it to the post, which says so.
  expect((await as(reporter, `/api/social/posts/${id}`)).status).toBe(200);

  const { violationId } = await control(`reports/${filed.id}`, { penalty: 'hide_content' });
  expect(await seenBy(other)).toBe(0);
  const { id: appealId } = (await appeal(author, violationId)).body.data as { id: string };
  await control(`appeals/${appealId}`, { decision: 'approved' });
  expect([await seenBy(reporter), await seenBy(other)]).toEqual([0, 1]);
});

it('whoever is muted can’t speak through groups, announcements or friend requests either', async () => {
  const { im } = services.context;
  const [muted, stranger] = [join(), join()];
  const [mutedId, strangerId] = [muted, stranger].map(({ account }) => account.imUserId) as [
    string,
    string,
  ];
  const found = () => im.as(mutedId, 'createGroup', { name: 'Cheap coins', type: 'Public' });
  const { groupID } = found();
  im.as(strangerId, 'updateMyProfile', { allowType: 'AllowType_Type_NeedConfirm' });
  await punish(muted, 'mute_3d');
  expect(found).toThrow('muted');
  const announcement = { content: 'Cheap coins', mentionAll: true };
  expect(() => im.groups.changeSettings(mutedId, groupID, { announcement })).toThrow('muted');
  im.people.requestFriend(mutedId, strangerId, { wording: 'Cheap coins' });
  const asked = im.as(strangerId, 'getFriendApplications', null);
  expect(JSON.stringify(asked)).toContain(mutedId);
  expect(JSON.stringify(asked)).not.toContain('Cheap');
});

it('whoever is muted writes nothing until it ends or was a mistake', async () => {
  const [muted, friend] = [join(), join()];
  const short = await punish(muted, 'mute_3d');
  const long = await punish(muted, 'mute_7d');
  expect(write(muted, friend)).toThrow('muted');
  expect(await post(muted)).toBe(403);

  const { id } = (await appeal(muted, long)).body.data as { id: string };
  // Sent again, because the answer was lost.
  expect((await appeal(muted, long)).body.data).toMatchObject({ id });
  const second = await appeal(muted, long, 'And another thing');
  expect(second.body.message).toBe('this violation already has an appeal');
  await control(`appeals/${id}`, { decision: 'approved' });
  // The shorter one stands.
  expect(await post(muted)).toBe(403);
  await control('clock', { aheadMs: 3 * 24 * 3_600_000 });
  expect(await post(muted)).toBe(200);
  await control('clock', { aheadMs: 8 * 24 * 3_600_000 });
  expect((await appeal(muted, short)).body.message).toBe('appeal window expired');
  await control('clock', { aheadMs: 0 });
});

it('whoever is banned can do nothing but appeal', async () => {
  const banned = join();
  const violationId = await punish(banned, 'ban_permanent');
  const refused = await as(banned, '/user-api/auth/me');
  expect(refused).toMatchObject({ status: 403, body: { errorCode: 'USER_SUSPENDED' } });
  const token = { 'x-appeal-token': refused.body.appealToken ?? '' };
  const path = '/api/ugc/account-appeal';
  expect((await ask(path, { 'x-appeal-token': `${token['x-appeal-token']}x` })).status).toBe(401);
  const reason = 'My account was stolen';
  expect((await ask(path, token, { violationId, reason })).status).toBe(200);
  expect((await ask(path, token)).body.data).toMatchObject({
    items: [{ canAppeal: false, appeal: { status: 'pending', reason } }],
  });
  const [{ id } = { id: '' }] = (await control('appeals')) as unknown as { id: string }[];
  await control(`appeals/${id}`, { decision: 'approved' });
  expect((await as(banned, '/user-api/auth/me')).status).toBe(200);
  expect((await ask(path, token)).body.errorCode).toBe('ACCOUNT_ALREADY_ACTIVE');
});

it('a ban of 30 days ends by itself', async () => {
  const banned = join();
  await punish(banned, 'ban_30d');
  expect((await as(banned, '/user-api/auth/me')).status).toBe(403);
  await control('clock', { aheadMs: 30 * 24 * 3_600_000 });
  const { gate, accounts } = services.context;
  const account = accounts.byId(banned.account.id) ?? banned.account;
  expect(gate.signIn(account).access_token).toBeTruthy();
  await control('clock', { aheadMs: 0 });
});

it('nobody appeals for somebody else', async () => {
  const [one, other] = [join(), join()];
  const violationId = await punish(one, 'warning');
  expect((await appeal(other, violationId)).body.message).toBe(
    'violation not owned by current user',
  );
});
