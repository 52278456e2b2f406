/*
 * Registers the HTTP routes for the feed, people, notifications and news, and the hook that clears
 * up after a deleted account. A handler typically gets the account from the gate, parses input
 * with zod, checks that the target can be seen and that no block stands in the way, then calls the
 * parts built by `createDiscover`. Writes that may earn a reward run in one transaction with the
 * recording of the deed. Posts, reposts and comments accept an idempotency key, so that a client
 * may repeat a request after a lost answer.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import type { Account } from '@/local/accounts/accounts';
import { sourceOf } from '@/local/accounts/devices';
import { ok, Refusal } from '@/local/api/answers';
import { createRateLimit } from '@/local/api/rateLimit';
import type { Deed } from '@/local/deeds';
import { requirePicture } from '@/local/files/shownPictures';
import type { LocalContext, Service } from '@/local/service';
import { createDiscover, type Discover } from './discover';
import { discoverMigrations, type Post } from './records';

const LONGEST_POST = 5000;
const LONGEST_COMMENT = 200;
const MOST_PICTURES = 9;

/**
 * Query values arrive as text, hence the coercion. A number outside 1 to 50 is refused, not
 * trimmed to fit; without one it is 20.
 */
const limit = z.coerce.number().int().min(1).max(50).default(20);
/**
 * Pages take rows with an id below the cursor, so this huge default starts at the newest row.
 */
const cursor = z.coerce.number().int().positive().default(Number.MAX_SAFE_INTEGER);
const pageQuery = z.object({ limit, cursor });
const noticesQuery = pageQuery.extend({
  tab: z.enum(['all', 'reply', 'like', 'follow']).default('all'),
});
const newsQuery = pageQuery.extend({
  kind: z.enum(['flash', 'article']).default('flash'),
  language: z.enum(['en', 'zh']).default('zh'),
});
/**
 * Comments are paged by number, unlike the other lists, which go by cursor.
 */
const commentsQuery = z.object({
  page: z.coerce.number().int().min(1).max(100_000).default(1),
  limit,
});

const visibility = z.enum(['public', 'mutual_follow', 'fans', 'private']);
/**
 * Trims before it measures, so blanks at the ends don't count. A comment of three spaces becomes
 * empty and then fails `min(1)`.
 */
const words = (longest: number) => z.string().trim().max(longest);
const size = z.number().int().positive().optional();
/**
 * An empty body passes here because pictures alone make a post; the handler refuses a form that
 * has neither.
 */
const postForm = z.object({
  body: words(LONGEST_POST).default(''),
  visibility: visibility.default('public'),
  media: z
    .array(
      z.object({
        url: z.url().max(2000),
        width: size,
        height: size,
        bytes: size,
        mime: z.string().max(100).optional(),
      }),
    )
    .max(MOST_PICTURES)
    .default([]),
});
/**
 * The outer default lets a repost come with no request body at all.
 */
const repostForm = z.object({ body: words(LONGEST_POST).default('') }).default({ body: '' });
const visibilityForm = z.object({ visibility });
const commentForm = z.object({
  body: words(LONGEST_COMMENT).min(1),
  parentId: z.coerce.number().int().positive().optional(),
});
/**
 * Either everything or a list of at most 200 ids; the handler tells them apart by the key `all`.
 */
const readForm = z.union([
  z.object({ all: z.literal(true) }),
  z.object({ ids: z.array(z.coerce.number().int()).max(200) }),
]);
const listVisibility = z.enum(['public', 'self']).optional();
const privacyForm = z.object({
  followingListVisibility: listVisibility,
  followerListVisibility: listVisibility,
});
const newsForm = z.object({
  kind: z.enum(['flash', 'article']).default('flash'),
  language: z.enum(['en', 'zh']).default('en'),
  category: z.string().default('vorna'),
  title: z.string().min(1),
  summary: z.string().optional(),
  body: z.string().optional(),
  sourceName: z.string().default('Vorna News'),
  coverUrl: z.string().optional(),
});
/**
 * A key of the wrong length is read as no key, not refused: 'abc' gives undefined, and the request
 * then runs without protection against repeats.
 */
const idempotencyKeySchema = z.string().min(8).max(100).optional().catch(undefined);

/**
 * Throws when `owner` has blocked `account`. Call it before writing anything.
 */
const requireNotBlocked = ({ hasBlocked }: Discover, owner: number, account: Account) => {
  if (!hasBlocked(owner, account)) return;
  throw new Refusal(403, ['This person takes nothing from you', '对方不接受你的互动']);
};

interface OfThing {
  Params: { id: string };
}

/**
 * The limit on posts uses a sixth of it: 3,600,000 / 6 = 600,000 ms, or ten minutes.
 */
const HOUR_MS = 3_600_000;
const tooOften = () => new Refusal(429, ['Too many requests', '操作过于频繁']);
/** Enough for busy people, while nobody fills the feeds of all others. */
const createRateLimits = () => ({
  // Fewer than the first page of everybody's feed has.
  post: createRateLimit(19, HOUR_MS / 6),
  comment: createRateLimit(300, HOUR_MS),
  like: createRateLimit(1200, HOUR_MS),
});

function registerPosts(api: FastifyInstance, context: LocalContext, discover: Discover) {
  // Made once per registration and shared by the routes below, so new posts and reposts draw on
  // the same limit.
  const rateLimits = createRateLimits();
  const { gate, deeds, store } = context;
  const { posts, comments } = discover;
  const requireAccountFor = (request: FastifyRequest, deed: keyof typeof rateLimits) => {
    const account =
      deed === 'like' ? gate.requireAccount(request) : gate.requireUnmutedAccount(request);
    // Runs before the handler's other checks, so a request that is refused later has already gone
    // through the limiter.
    if (!rateLimits[deed](account.imUserId)) throw tooOften();
    return account;
  };
  // Reads the post again as the account sees it, for the counts and the like mark. The reward
  // comes from the argument instead, so a caller that has just stored one must pass it along.
  const answerWith = (account: Account, post: Post) =>
    ok({
      ...posts.recordOf(posts.find(account, String(post.id)), account),
      reward: post.reward === null ? undefined : (JSON.parse(post.reward) as object),
    });
  /** Answers a repeated request with the post that the first one has made. */
  const replayEarlierAnswer = (account: Account, key: string | undefined) => {
    // Without a key, or with one not used before by this account, the result is undefined and the
    // handler goes on.
    const before = posts.findPostByIdempotencyKey(account, key);
    return before && answerWith(account, before);
  };
  /** The reward for a like, comment or repost; one's own posts bring none. */
  const earn = (request: FastifyRequest, account: Account, deed: Deed, post: Post) =>
    post.author === account.id
      ? undefined
      : deeds.recordDeed(account.imUserId, deed, String(post.id), sourceOf(request));

  api.get('/api/social/feed/global', (request) => {
    const { cursor: before, limit: most } = pageQuery.parse(request.query);
    return ok(posts.global(gate.requireAccount(request), before, most));
  });
  api.get('/api/social/feed/following', (request) => {
    const { cursor: before, limit: most } = pageQuery.parse(request.query);
    return ok(posts.following(gate.requireAccount(request), before, most));
  });

  api.post('/api/social/posts', (request) => {
    const account = gate.requireUnmutedAccount(request);
    const key = idempotencyKeySchema.parse(request.headers['idempotency-key']);
    // Stands before the form, picture and rate checks, so that a repeat gets its answer even when
    // the limit has been reached since.
    const before = replayEarlierAnswer(account, key);
    if (before) return before;

    const form = postForm.parse(request.body);
    if (form.body === '' && form.media.length === 0) {
      throw new Refusal(400, ['Write something or add a photo', '请输入内容或添加图片']);
    }
    // Checks each picture before the limiter and before anything is written.
    for (const { url } of form.media) requirePicture(store, url);
    if (!rateLimits.post(account.imUserId)) throw tooOften();
    // The post, the deed and the stored reward belong together: a failure between them must not
    // leave a post whose repeat would be answered without its reward.
    return store.transaction(() => {
      const post = posts.create(account, { ...form, idempotencyKey: key });
      // Only posts with pictures are recorded as a deed; plain text brings no reward.
      const reward =
        form.media.length > 0
          ? deeds.recordDeed(account.imUserId, 'post', String(post.id), sourceOf(request))
          : undefined;
      if (reward) posts.keepReward(post, reward);
      // `post` was read before the reward was stored, so the new value is laid over it.
      return answerWith(account, { ...post, reward: reward ? JSON.stringify(reward) : null });
    });
  });
  api.post<OfThing>('/api/social/posts/:id/repost', (request) => {
    // Unlike for a new post, the limiter comes first here, so repeated requests pass through it
    // too.
    const account = requireAccountFor(request, 'post');
    const key = idempotencyKeySchema.parse(request.headers['idempotency-key']);
    const before = replayEarlierAnswer(account, key);
    if (before) return before;

    const original = posts.find(account, request.params.id);
    // This concerns the author of the post being reposted, who may not be the author of the first
    // post in the chain.
    requireNotBlocked(discover, original.author, account);
    // `??` turns a null body into undefined, the only value for which the form's default steps in.
    const { body } = repostForm.parse(request.body ?? undefined);
    return store.transaction(() => {
      const post = posts.create(account, { body, repostOf: original, idempotencyKey: key });
      // The deed names the original post, while the reward is kept with the new one, where a
      // repeated request looks for it.
      const reward = earn(request, account, 'repost', original);
      if (reward) posts.keepReward(post, reward);
      return answerWith(account, { ...post, reward: reward ? JSON.stringify(reward) : null });
    });
  });

  api.get<OfThing>('/api/social/posts/:id', (request) => {
    const account = gate.requireAccount(request);
    return ok(posts.recordOf(posts.find(account, request.params.id), account));
  });
  api.delete<OfThing>('/api/social/posts/:id', (request) => {
    // `findOwn` answers 404 for a post the account can't see and 403 for somebody else's, so
    // `remove` is reached only by the author.
    posts.remove(posts.findOwn(gate.requireAccount(request), request.params.id));
    return ok({ deleted: true });
  });
  api.patch<OfThing>('/api/social/posts/:id/visibility', (request) => {
    const post = posts.findOwn(gate.requireAccount(request), request.params.id);
    const { visibility: wanted } = visibilityForm.parse(request.body);
    posts.setVisibility(post, wanted);
    return ok({ visibility: wanted });
  });
  api.post<OfThing>('/api/social/posts/:id/view', (request) =>
    ok({ viewCount: posts.countView(posts.find(gate.requireAccount(request), request.params.id)) }),
  );
  // Works as a switch: the same request likes a post and, sent again, takes the like back.
  api.post<OfThing>('/api/social/posts/:id/like', (request) => {
    const account = requireAccountFor(request, 'like');
    const post = posts.find(account, request.params.id);
    // A like can be taken back also after a block.
    if (!post.isLiked) requireNotBlocked(discover, post.author, account);
    return store.transaction(() => {
      const liked = discover.like(post, account);
      const reward = liked ? earn(request, account, 'like', post) : undefined;
      // `post` was read before the switch, so its count is adjusted by hand: 4 likes become 5
      // after liking, or 3 after taking it back.
      return ok({ liked, likeCount: post.likes + (liked ? 1 : -1), reward });
    });
  });

  api.get<OfThing>('/api/social/posts/:id/comments', (request) => {
    // Finding the post first keeps the comments of a post that the account may not see from being
    // listed.
    const post = posts.find(gate.requireAccount(request), request.params.id);
    const { page, limit: most } = commentsQuery.parse(request.query);
    return ok(comments.page(post, page, most));
  });
  api.post<OfThing>('/api/social/posts/:id/comments', (request) => {
    const account = requireAccountFor(request, 'comment');
    const post = posts.find(account, request.params.id);
    const key = idempotencyKeySchema.parse(request.headers['idempotency-key']);
    const before = comments.findCommentByIdempotencyKey(account, key);
    // The earlier comment is answered with the present count. Comments don't keep their reward, so
    // this answer has none.
    if (before) return ok({ ...comments.recordOf(before), commentCount: comments.countOf(post) });

    requireNotBlocked(discover, post.author, account);
    const { body, parentId } = commentForm.parse(request.body);
    return store.transaction(() => {
      const comment = discover.comment(post, account, body, parentId);
      // Stored in the same transaction as the comment, so there is no moment when the comment
      // exists without its key. The pair of author and key is unique in the table.
      if (key) comments.storeIdempotencyKey(comment, key);
      const reward = earn(request, account, 'comment', post);
      return ok({ ...comments.recordOf(comment), commentCount: comments.countOf(post), reward });
    });
  });
}

function registerPeople(api: FastifyInstance, context: LocalContext, discover: Discover) {
  const { gate, deeds, accounts, store } = context;
  const { posts, comments, follows, notices } = discover;
  // Finds the person named in the path; a deleted account is answered like one that never was.
  const personOf = ({ params }: FastifyRequest) => {
    const account = accounts.byAnyId((params as OfThing['Params']).id);
    if (!account || account.status === 'deleted') {
      throw new Refusal(404, ['There is no such person', '用户不存在']);
    }
    return account;
  };

  // One limit for following and unfollowing together, since both routes come from the same
  // function.
  const mayFollow = createRateLimit(300, HOUR_MS);
  // Returns the handler for one direction, so that the two routes differ only in `isWanted`.
  const follow = (isWanted: boolean) => (request: FastifyRequest) => {
    const account = gate.requireAccount(request);
    const other = personOf(request);
    if (!mayFollow(account.imUserId)) throw tooOften();
    if (other.id === account.id) {
      throw new Refusal(400, ['You can’t follow yourself', '不能关注自己']);
    }
    // Unfollowing stays possible after a block.
    if (isWanted) requireNotBlocked(discover, other.id, account);
    return store.transaction(() => {
      discover.follow(account, other, isWanted);
      const reward = isWanted
        ? deeds.recordDeed(account.imUserId, 'follow', other.imUserId, sourceOf(request))
        : undefined;
      // Whoever may not see the list doesn't learn its length either. The count is then undefined
      // and drops out of the JSON.
      const isShown = follows.maySee('followers', other, account);
      const followerCount = isShown ? follows.count('followers', other.id) : undefined;
      return ok({ following: isWanted, followerCount, reward });
    });
  };
  api.post('/api/social/follow/:id', follow(true));
  api.delete('/api/social/follow/:id', follow(false));

  api.get('/api/social/users/:id/profile', (request) => {
    const account = gate.requireAccount(request);
    const person = personOf(request);
    // Gives null for a hidden list, so that the field stays in the answer and differs from a real
    // 0.
    const count = (kind: 'following' | 'followers') =>
      follows.maySee(kind, person, account) ? follows.count(kind, person.id) : null;
    return ok({
      following: follows.isFollowing(account.id, person.id),
      followerCount: count('followers'),
      followingCount: count('following'),
      postCount: posts.countOf(person, account),
      listCountHiddenMode: 'dash',
    });
  });
  api.get('/api/social/users/:id/posts', (request) => {
    const { cursor: before, limit: most } = pageQuery.parse(request.query);
    return ok(posts.of(personOf(request), gate.requireAccount(request), before, most));
  });
  api.get('/api/social/users/:id/replies', (request) => {
    const { cursor: before, limit: most } = pageQuery.parse(request.query);
    return ok(comments.by(personOf(request), gate.requireAccount(request), before, most));
  });
  // The kind is both the end of the path and the list to read, so the names must match `ListKind`.
  for (const kind of ['following', 'followers'] as const) {
    api.get(`/api/social/users/:id/${kind}`, (request) => {
      const account = gate.requireAccount(request);
      const person = personOf(request);
      // `list` doesn't check privacy, so this has to come before it.
      if (!follows.maySee(kind, person, account)) {
        throw new Refusal(403, ['This list is private', '该列表不可见']);
      }
      const { cursor: before, limit: most } = pageQuery.parse(request.query);
      return ok(follows.list(kind, person, account, before, most));
    });
  }

  api.get('/api/social/me/privacy', (request) =>
    ok(follows.privacyOf(gate.requireAccount(request))),
  );
  api.put('/api/social/me/privacy', (request) =>
    ok(follows.setPrivacy(gate.requireAccount(request), privacyForm.parse(request.body))),
  );

  api.get('/api/social/notifications', (request) => {
    const { tab, cursor: before, limit: most } = noticesQuery.parse(request.query);
    return ok(notices.page(gate.requireAccount(request), tab, before, most));
  });
  api.get('/api/social/notifications/unread-count', (request) =>
    ok({ count: notices.unread(gate.requireAccount(request)) }),
  );
  api.post('/api/social/notifications/read', (request) => {
    const account = gate.requireAccount(request);
    const which = readForm.parse(request.body);
    // `in` tells the two forms of the union apart; an empty list of ids marks nothing.
    notices.markRead(account, 'all' in which ? 'all' : which.ids);
    return ok({});
  });
}

function registerNews(api: FastifyInstance, { gate, settings }: LocalContext, { news }: Discover) {
  api.get('/api/social/news', (request) => {
    // The account itself isn't used: the call is there to turn away requests without one.
    gate.requireAccount(request);
    const { kind, language, cursor: before, limit: most } = newsQuery.parse(request.query);
    return ok(news.page(kind, language, before, most));
  });
  api.get<OfThing>('/api/social/news/:id', (request) => {
    gate.requireAccount(request);
    // Text that is no number gives NaN, which becomes 0. Ids start at 1, so the answer is the
    // ordinary 404.
    const item = news.find(Number(request.params.id) || 0);
    if (!item) throw new Refusal(404, ['This is not there any more', '内容已不存在']);
    return ok(item);
  });
  // Looked at once, at registration: without this setting the route doesn't exist.
  if (settings.control) {
    api.post('/control/news', (request) => news.add(newsForm.parse(request.body)) ?? {});
  }
}

/** The feed with its posts, comments and follows, and the news. */
export const discover: Service = {
  migrations: discoverMigrations,
  register({ api }, context) {
    // One instance serves the three groups of routes and the hook below.
    const room = createDiscover(context);
    context.accounts.onChanged((account) => {
      // Other changes of an account leave its posts and follows as they are.
      if (account.status === 'deleted') room.forget(account);
    });
    registerPosts(api, context, room);
    registerPeople(api, context, room);
    registerNews(api, context, room);
  },
};
