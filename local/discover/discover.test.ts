/*
 * Tests posts, reposts, comments, notices and lists of people over HTTP, against services that are
 * started once for all tests. Four people with fixed follows between them play the readers and
 * writers, and the helpers send requests in their names. Accounts, posts and settings stay from
 * one test to the next, so a new test has to reckon with what earlier ones have left.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { Account } from '@/local/accounts/accounts';
import { startTestServices } from '@/local/testServices';

interface Person {
  account: Account;
  token: string;
}
interface PostRecord {
  id: string;
  body: string;
  author: { userId: string };
  repostCount: number;
  repostOf?: PostRecord;
}

/**
 * Set in beforeAll, so usable only inside tests and helpers, not in the tables of it.each.
 */
let services: Awaited<ReturnType<typeof startTestServices>>;
let maya: Person;
let fan: Person;
let friend: Person;
let stranger: Person;

beforeAll(async () => {
  services = await startTestServices();
  const { accounts, gate } = services.context;
  // Makes the account and its token directly in the services, without going through a login over
  // HTTP.
  const join = (name: string): Person => {
    const account = accounts.create({ name });
    return { account, token: gate.signIn(account).access_token };
  };
  [maya, fan, friend, stranger] = [join('Maya'), join('Fan'), join('Friend'), join('Stranger')];
  // With the next line this gives each reader a different standing: friend and Maya follow each
  // other, fan only follows her, and stranger has no tie to her. The table of visibilities below
  // rests on it.
  for (const who of [fan, friend]) await follow(who, maya);
  await follow(maya, friend);
});
afterAll(() => services.end());

/**
 * A refusal comes back as a status and doesn't throw, so tests can compare 403 and 404. The
 * content type is sent only with a body, because Fastify refuses an empty body that claims to be
 * JSON.
 */
async function ask<T = Record<string, unknown>>(
  who: Person,
  path: string,
  { method = 'GET', body, press }: { method?: string; body?: object; press?: string } = {},
) {
  const response = await fetch(`${services.settings.apiOrigin}/api/social/${path}`, {
    method,
    headers: {
      Authorization: `Bearer ${who.token}`,
      ...(body && { 'Content-Type': 'application/json' }),
      ...(press && { 'Idempotency-Key': press }),
    },
    body: body && JSON.stringify(body),
  });
  const { data } = (await response.json()) as { data: T };
  return { status: response.status, data };
}
/**
 * Sends an empty object if no body is given. The press becomes the Idempotency-Key, which marks
 * repeated requests as one.
 */
const post = <T = PostRecord>(who: Person, path: string, body: object = {}, press?: string) =>
  ask<T>(who, path, { method: 'POST', body, press });
const follow = (who: Person, whom: Person) => post(who, `follow/${whom.account.imUserId}`);
/**
 * Works for any list that answers with items of posts, such as a feed or the posts of one person.
 */
const bodiesOf = async (who: Person, list: string) => {
  const { data } = await ask<{ items: PostRecord[] }>(who, list);
  return data.items.map(({ body }) => body);
};

it.each([
  ['public', ['maya', 'friend', 'fan', 'stranger']],
  ['fans', ['maya', 'friend', 'fan']],
  ['mutual_follow', ['maya', 'friend']],
  ['private', ['maya']],
])('a post for "%s" reaches %j, whatever anybody asks for', async (visibility, readers) => {
  // Differs for each visibility, so that the lists below can be searched for this very post.
  const body = `for ${visibility}`;
  const { data: made } = await post(maya, 'posts', { body, visibility });
  // Its words may travel in a repost; those go no further than the post itself.
  const { data: repost } = await post(maya, `posts/${made.id}/repost`, { body: `//@Maya:${body}` });
  const people = { maya, friend, fan, stranger };
  for (const [name, who] of Object.entries(people)) {
    const isFor = readers.includes(name);
    // Both ids have to behave alike: a repost that quotes a private post must not reach more
    // people than that post.
    for (const id of [made.id, repost.id]) {
      for (const path of [`posts/${id}`, `posts/${id}/comments`]) {
        // Name and path stand in the comparison only so that a failure tells who asked for what.
        expect([name, path, (await ask(who, path)).status]).toEqual([
          name,
          path,
          isFor ? 200 : 404,
        ]);
      }
      // Only tried by those who may not see the post. They get 404 and not 403, which would tell
      // them that it exists.
      for (const deed of ['like', 'view', 'repost', 'comments']) {
        if (!isFor)
          expect((await post(who, `posts/${id}/${deed}`, { body: 'x' })).status).toBe(404);
      }
    }
    const own = await bodiesOf(who, `users/${maya.account.imUserId}/posts`);
    expect(own.includes(body)).toBe(isFor);
    // Stricter than the list above: the feed for everybody leaves out posts of limited reach even
    // for those who may read them, Maya included.
    expect((await bodiesOf(who, 'feed/global')).includes(body)).toBe(visibility === 'public');
  }
  // Whoever can read the post learns that deleting it is forbidden; for anybody else it isn't
  // there. So fan gets 403 for "public" and "fans", and 404 for the other two.
  expect((await ask(fan, `posts/${made.id}`, { method: 'DELETE' })).status).toBe(
    readers.includes('fan') ? 403 : 404,
  );
});

it('publishes once what comes twice from the same press', async () => {
  const draft = { body: 'Only once' };
  // The same key and the same body: the second request has to give back the first post instead of
  // making another.
  const first = await post(maya, 'posts', draft, 'press-0001');
  const again = await post(maya, 'posts', draft, 'press-0001');
  expect(again.data.id).toBe(first.data.id);
  const repost = () => post(fan, `posts/${first.data.id}/repost`, {}, 'press-0002');
  // The second call starts after the first has been answered, so this covers a repeat, not two
  // requests at the same moment.
  expect((await repost()).data.id).toBe((await repost()).data.id);
  const comment = () =>
    post(fan, `posts/${first.data.id}/comments`, { body: 'So do I' }, 'press-0003');
  expect((await comment()).data.id).toBe((await comment()).data.id);
  // Equal ids alone wouldn't rule out a second post that was stored unseen; the feed of a follower
  // would show it.
  expect(
    (await bodiesOf(fan, 'feed/following')).filter((body) => body === 'Only once'),
  ).toHaveLength(1);
});

// Each draft breaks one rule. The last has a proper body, so that only its visibility can be the
// cause.
it.each([
  ['nothing', {}],
  ['a picture that lies elsewhere', { media: [{ url: 'https://a.example/spy.png' }] }],
  ['a visibility of its own', { body: 'x', visibility: 'everybody' }],
])('refuses a post with %s', async (_what, draft) => {
  expect((await post(maya, 'posts', draft)).status).toBe(400);
});

it('keeps a chain of reposts whole, also when its links and its first post go', async () => {
  const { data: first } = await post(maya, 'posts', { body: 'hello' });
  const { data: second } = await post(fan, `posts/${first.id}/repost`, { body: 'nice' });
  const { data: third } = await post(friend, `posts/${second.id}/repost`, { body: 'wow' });
  // Reads the two links above the third post, as a person without ties to the authors sees them. A
  // missing link is undefined.
  const chain = async () => {
    const { data } = await ask<PostRecord>(stranger, `posts/${third.id}`);
    return [data.repostOf, data.repostOf?.repostOf].map(
      (link) => link && [link.author.userId, link.body],
    );
  };
  const [idOfMaya, idOfFan] = [maya.account.imUserId, fan.account.imUserId];
  expect(await chain()).toEqual([
    [idOfFan, 'nice'],
    [idOfMaya, 'hello'],
  ]);
  // Fan reposted it directly and friend by way of fan's repost; both count for the first post.
  expect((await ask<PostRecord>(maya, `posts/${first.id}`)).data.repostCount).toBe(2);
  await ask(fan, `posts/${second.id}`, { method: 'DELETE' });
  // The deleted link drops out and the chain closes: the third post now points straight to Maya's.
  expect(await chain()).toEqual([[idOfMaya, 'hello'], undefined]);
  await ask(maya, `posts/${first.id}`, { method: 'DELETE' });
  // The first post leaves an empty link without author or words, so the repost still shows that it
  // answered something.
  expect(await chain()).toEqual([['', ''], undefined]);
});

it('tells people once of a like or a follow, of every reply, and never of their own', async () => {
  const { data: made } = await post(stranger, 'posts', { body: 'Who reads this?' });
  const on = `posts/${made.id}`;
  // Three presses by one person may leave one notice only.
  for (let press = 0; press < 3; press += 1) await post(fan, `${on}/like`);
  // A like of one's own post must not show up in the list below.
  await post(stranger, `${on}/like`);
  const { data: comment } = await post(fan, `${on}/comments`, { body: 'I do' });
  const { data: answer } = await post<{ parentId: string }>(stranger, `${on}/comments`, {
    body: 'Thank you',
    parentId: comment.id,
  });
  expect(answer.parentId).toBe(comment.id);
  await follow(fan, stranger);
  await follow(fan, stranger);

  const noticesOf = async (who: Person) => {
    type Notice = { type: string; bodySnippet: string; read: boolean };
    const { data } = await ask<{ items: Notice[] }>(who, 'notifications');
    return data.items.map(({ type, bodySnippet, read }) => [type, bodySnippet, read]);
  };
  // Newest first. A comment on a post counts as a reply too, and a like quotes the post, while a
  // follow has nothing to quote.
  expect(await noticesOf(stranger)).toEqual([
    ['follow', null, false],
    ['reply', 'I do', false],
    ['like', 'Who reads this?', false],
  ]);
  // Only the newest, because earlier tests have also acted on what fan posted.
  expect((await noticesOf(fan))[0]).toEqual(['reply', 'Thank you', false]);
  await post(stranger, 'notifications/read', { all: true });
  expect((await ask(stranger, 'notifications/unread-count')).data).toEqual({ count: 0 });
});

it('shows lists of people only to whom their owner allows', async () => {
  const { imUserId } = maya.account;
  const body = { followerListVisibility: 'self' };
  await ask(maya, 'me/privacy', { method: 'PUT', body });
  const countFor = async (who: Person) =>
    (await ask(who, `users/${imUserId}/profile`)).data.followerCount;
  // Fan and friend make two. Others get null rather than 0, which would be a false count.
  expect([await countFor(maya), await countFor(fan)]).toEqual([2, null]);
  expect((await ask(fan, `users/${imUserId}/followers`)).status).toBe(403);
  // The list of those she follows has a setting of its own, which stays as it was.
  expect((await ask(fan, `users/${imUserId}/following`)).status).toBe(200);
});

it('takes the posts of whoever leaves for good', async () => {
  await post(stranger, 'posts', { body: 'Soon gone' });
  // Set on the account itself, with no request to a route, so the posts have to vanish through
  // this change alone.
  services.context.accounts.update(stranger.account.id, { status: 'deleted' });
  expect(await bodiesOf(fan, 'feed/global')).not.toContain('Soon gone');
});

it('whoever is blocked can’t answer, like, repost or follow, and is heard of nowhere else', async () => {
  const { im, accounts, gate } = services.context;
  const account = accounts.create({ name: 'Rude' });
  const rude = { account, token: gate.signIn(account).access_token };
  const { data: made } = await post(maya, 'posts', { body: 'Good morning' });
  const { data: talk } = await post(friend, 'posts', { body: 'Who is up?' });
  const { data: mine } = await post(maya, `posts/${talk.id}/comments`, { body: 'Me' });
  const unread = async () =>
    (await ask<{ count: number }>(maya, 'notifications/unread-count')).data.count;
  // Taken before the block, so that anything the blocked person causes afterwards would raise it.
  const before = await unread();
  // The block is made in the messaging service, and the social routes have to respect it.
  im.as(maya.account.imUserId, 'block', { userIDList: [rude.account.imUserId] });
  const tries = ['comments', 'like', 'repost'].map((what) =>
    post(rude, `posts/${made.id}/${what}`, { body: 'You again' }),
  );
  const answers = await Promise.all([...tries, follow(rude, maya)]);
  expect(answers.map(({ status }) => status)).toEqual([403, 403, 403, 403]);
  // The post belongs to friend, who has blocked nobody, so the answer is accepted. It is aimed at
  // Maya's comment, though, and she must not hear of it.
  const beside = { body: 'You again', parentId: mine.id };
  expect((await post(rude, `posts/${talk.id}/comments`, beside)).status).toBe(200);
  expect(await unread()).toBe(before);
});

it('shows no picture that would fill the memory of whoever scrolls past it', async () => {
  const { store, settings } = services.context;
  const name = `${'a'.repeat(32)}.png`;
  // Writes only the row in the table, no picture, so the refusal can't come from looking at an
  // image.
  store.run('INSERT INTO files VALUES (?, ?, ?, ?)', name, maya.account.imUserId, 12_000, 1e8);
  // An address on the services' own origin, unlike the picture from elsewhere that is refused
  // further up.
  const media = [{ url: `${settings.apiOrigin}/files/${name}` }];
  expect((await post(maya, 'posts', { media })).status).toBe(400);
});

it('nobody takes the whole first page of everybody’s feed', async () => {
  await post(friend, 'posts', { body: 'Fresh bread at the corner' });
  for (let at = 0; at < 30; at += 1) await post(stranger, 'posts', { body: 'Buy now' });
  expect(await bodiesOf(fan, 'feed/global')).toContain('Fresh bread at the corner');
});
