import { queryOptions } from '@tanstack/react-query';
import * as z from 'zod/mini';
import {
  count,
  flag,
  id,
  listOf,
  made,
  maybeNumber,
  maybeText,
  text,
  type Schema,
} from '@/foundation/schemas/schemas';
import { api } from './client';
import type { PostMedia, PostVisibility, SocialAuthor, SocialPost } from './socialPost';
import { socialTaskReward, type SocialTaskReward } from './socialReward';

export type { PostMedia, PostVisibility, SocialAuthor, SocialPost } from './socialPost';

/** "following" are the posts of those whom one follows, "global" is the public square. */
export type SocialFeedKind = 'following' | 'global';

/** A page of a list; its `nextCursor` asks for the next one, null ends it. */
export interface SocialCursorPage<T> {
  items: T[];
  nextCursor: string | null;
}

const MOST_A_PAGE = 20;

// ---- what the service says ----

const reward = z.catch(z.optional(socialTaskReward), undefined);

const firstFilled = (...names: string[]) => names.map((name) => name.trim()).find(Boolean);
const author: Schema<SocialAuthor> = made(
  z.object({
    userId: text,
    name: text,
    nickname: text,
    nickName: text,
    displayName: text,
    profileImage: maybeText,
    isOfficial: flag,
    following: z.catch(z.nullable(z.boolean()), null),
    about: z.optional(maybeText),
  }),
  ({ nickname, nickName, displayName, ...said }) => ({
    ...said,
    name: firstFilled(said.name, nickname, nickName, displayName) ?? said.userId,
  }),
);

const size = z.catch(z.optional(z.number().check(z.positive())), undefined);
const media = z.object({ url: z.string().check(z.minLength(1)), width: size, height: size });
const visibility: Schema<PostVisibility> = z.catch(
  z.enum(['public', 'mutual_follow', 'fans', 'private']),
  'public',
);
const wholeCount = made(count, Math.trunc);

const postFields = {
  id,
  author,
  body: text,
  createdAt: text,
  visibility,
  likeCount: wholeCount,
  commentCount: wholeCount,
  repostCount: wholeCount,
  viewCount: wholeCount,
  media: listOf(media),
  likedByMe: flag,
  repostOf: z.catch(z.nullable(z.lazy((): Schema<SocialPost> => socialPost)), null),
};
const socialPost: Schema<SocialPost> = z.object(postFields);

/** A new post, and what it has earned. */
export interface MadePost {
  post: SocialPost;
  reward?: SocialTaskReward;
}

/** Without its id and its author nothing was published, whatever the answer's status. */
const madePost: Schema<MadePost> = made(
  z.object({
    ...postFields,
    author: author.check(z.refine(({ userId }: SocialAuthor) => userId !== '')),
    reward,
  }),
  ({ reward: earned, ...post }) => ({ post, reward: earned }),
);

const pageOf = <T>(item: Schema<T>): Schema<SocialCursorPage<T>> =>
  z.object({ items: listOf(item), nextCursor: maybeText });

export const socialPostPage = pageOf(socialPost);

const person = z.object({ userId: text, name: text, profileImage: maybeText });
const comment = z.object({
  id,
  body: text,
  /** The comment at the head of its thread. */
  parentId: maybeText,
  authorUserId: text,
  author: z.catch(z.nullable(person), null),
  createdAt: text,
});
export type SocialComment = z.infer<typeof comment>;

const commentPage = z.object({
  items: listOf(comment),
  page: count,
  limit: count,
  total: count,
});
export type SocialCommentPage = z.infer<typeof commentPage>;

const profile = z.object({
  following: flag,
  /** Null where its owner keeps the list to themselves. */
  followerCount: maybeNumber,
  followingCount: z.optional(maybeNumber),
  postCount: z.optional(maybeNumber),
  listCountHiddenMode: z.optional(z.catch(z.enum(['dash', 'hide']), 'dash')),
});
/** Whether I follow somebody, and how many do. */
export type SocialProfile = z.infer<typeof profile>;

const followResult = z.object({ following: flag, followerCount: maybeNumber, reward });
export type SocialFollowResult = z.infer<typeof followResult>;

const likeResult = z.object({ liked: flag, likeCount: wholeCount, reward });

const followUser = z.object({
  ...person.shape,
  userId: id,
  following: flag,
  about: z.optional(maybeText),
});
export type SocialFollowUser = z.infer<typeof followUser>;

const userReply = z.object({
  id,
  body: text,
  createdAt: text,
  postId: id,
  replyTo: z.catch(z.nullable(z.object({ userId: text, name: text })), null),
  post: z.catch(
    z.nullable(z.object({ author: z.object({ name: text }), bodySnippet: text })),
    null,
  ),
});
export type SocialUserReply = z.infer<typeof userReply>;

export type InteractionNotificationTab = 'all' | 'reply' | 'like' | 'follow';
const notification = z.object({
  id,
  /** "reply", "like" or "follow"; others may come. */
  type: text,
  actor: person,
  postId: maybeText,
  bodySnippet: maybeText,
  read: flag,
  /** Whether I follow the one who did it. */
  following: flag,
  createdAt: text,
});
export type InteractionNotification = z.infer<typeof notification>;

const listVisibility = z.catch(z.enum(['public', 'self']), 'public');
const privacy = z.object({
  followingListVisibility: listVisibility,
  followerListVisibility: listVisibility,
});
export type SocialPrivacy = z.infer<typeof privacy>;

export type SocialNewsKind = 'flash' | 'article';
const newsItem = z.object({
  id,
  kind: text,
  category: text,
  title: text,
  summary: maybeText,
  /** HTML of strangers: shown on a sealed page alone. */
  body: maybeText,
  sourceName: text,
  coverUrl: maybeText,
  publishedAt: text,
});
export type SocialNewsItem = z.infer<typeof newsItem>;

// ---- what can be asked ----

const of = (kind: 'posts' | 'users' | 'follow' | 'news', named: string, what = '') =>
  `/api/social/${kind}/${encodeURIComponent(named)}${what}`;
const paged = (cursor?: string | null) => ({ limit: MOST_A_PAGE, cursor });

interface Asked {
  cursor?: string | null;
  signal?: AbortSignal;
}

export const fetchSocialFeed = (kind: SocialFeedKind, { cursor, signal }: Asked = {}) =>
  api.get(`/api/social/feed/${kind}`, {
    read: socialPostPage,
    query: paged(cursor),
    signal,
    failed: 'discover.loadPostsFailed',
  });

export const fetchSocialPost = (postId: string, signal?: AbortSignal) =>
  api.get(of('posts', postId), { read: socialPost, signal, failed: 'discover.loadPostFailed' });

export interface PostDraft {
  media?: readonly PostMedia[];
  visibility?: PostVisibility;
  /** Names the press of the button: sent again under the same name, it is published once. */
  press?: string;
  signal?: AbortSignal;
}

const pressed = (press = ''): Record<string, string> | undefined =>
  press ? { 'Idempotency-Key': press } : undefined;

/** Publishes words, pictures or both. */
export function createSocialPost(body: string, draft: PostDraft = {}): Promise<MadePost> {
  const { media: pictures = [], visibility: seenBy = 'public', press, signal } = draft;
  const words = body.trim();
  return api.post(
    '/api/social/posts',
    {
      ...(words && { body: words }),
      ...(pictures.length > 0 && { media: pictures }),
      visibility: seenBy,
    },
    {
      read: madePost,
      headers: pressed(press),
      signal,
      failed: 'discover.publishFailed',
    },
  );
}

/** `press` as for a post of one's own. */
export function repostSocialPost(postId: string, body = '', press = ''): Promise<MadePost> {
  const words = body.trim();
  const sent = words ? { body: words } : {};
  return api.post(of('posts', postId, '/repost'), sent, {
    read: madePost,
    headers: pressed(press),
    failed: 'discover.publishFailed',
  });
}

export const deleteSocialPost = (postId: string) =>
  api.delete(of('posts', postId), { failed: 'discover.deleteFailed' });

export const updateSocialPostVisibility = (postId: string, wanted: PostVisibility) =>
  api.patch(
    of('posts', postId, '/visibility'),
    { visibility: wanted },
    {
      read: z.object({ visibility: z.catch(visibility, wanted) }),
      failed: 'discover.updateFailed',
    },
  );

export const reportSocialPostView = (postId: string) =>
  api.post(of('posts', postId, '/view'), undefined, {
    read: z.object({ viewCount: wholeCount }),
    failed: 'failure.request',
  });

/** Likes, or takes it back. */
export const toggleSocialLike = (postId: string) =>
  api.post(of('posts', postId, '/like'), undefined, {
    read: likeResult,
    failed: 'discover.likeFailed',
  });

/** Pages count from 1. */
export const fetchSocialComments = (postId: string, page = 1, signal?: AbortSignal) =>
  api.get(of('posts', postId, '/comments'), {
    read: commentPage,
    query: { page, limit: MOST_A_PAGE },
    signal,
    failed: 'discover.loadCommentsFailed',
  });

/** `parentId` is the comment at the head of the thread that is answered. */
export const createSocialComment = (
  postId: string,
  body: string,
  parentId?: string,
  press?: string,
) =>
  api.post(
    of('posts', postId, '/comments'),
    { body: body.trim(), parentId },
    {
      read: z.object({ ...comment.shape, commentCount: wholeCount, reward }),
      headers: pressed(press),
      failed: 'discover.commentFailed',
    },
  );

export function toggleSocialFollow(
  userId: string,
  isFollowing: boolean,
): Promise<SocialFollowResult> {
  const path = of('follow', userId);
  const call = { read: followResult, failed: 'discover.followFailed' } as const;
  return isFollowing ? api.delete(path, call) : api.post(path, undefined, call);
}

export const fetchSocialProfile = (userId: string, signal?: AbortSignal): Promise<SocialProfile> =>
  api.get(of('users', userId, '/profile'), {
    read: profile,
    signal,
    failed: 'discover.loadProfileFailed',
  });

/** Where somebody stands with me; whoever follows them keeps it up to date. */
export const socialProfileQuery = (userId: string) =>
  queryOptions({
    queryKey: ['social', 'profile', userId],
    queryFn: ({ signal }) => fetchSocialProfile(userId, signal),
  });

export const fetchSocialUserPosts = (userId: string, { cursor, signal }: Asked = {}) =>
  api.get(of('users', userId, '/posts'), {
    read: socialPostPage,
    query: paged(cursor),
    signal,
    failed: 'discover.loadPostsFailed',
  });

export const fetchSocialUserReplies = (userId: string, { cursor, signal }: Asked = {}) =>
  api.get(of('users', userId, '/replies'), {
    read: pageOf(userReply),
    query: paged(cursor),
    signal,
    failed: 'discover.loadRepliesFailed',
  });

const followList =
  (kind: 'followers' | 'following') =>
  (userId: string, { cursor, signal }: Asked = {}) =>
    api.get(of('users', userId, `/${kind}`), {
      read: pageOf(followUser),
      query: paged(cursor),
      signal,
      failed: 'discover.loadListFailed',
    });
export const fetchSocialFollowers = followList('followers');
export const fetchSocialFollowing = followList('following');

export const fetchInteractionNotifications = (
  tab: InteractionNotificationTab = 'all',
  { cursor, signal }: Asked = {},
) =>
  api.get('/api/social/notifications', {
    read: pageOf(notification),
    query: { tab, ...paged(cursor) },
    signal,
    failed: 'discover.loadNoticesFailed',
  });

export const fetchUnreadNotificationCount = async (signal?: AbortSignal): Promise<number> => {
  const { count: unread } = await api.get('/api/social/notifications/unread-count', {
    read: z.object({ count: wholeCount }),
    signal,
    failed: 'failure.request',
  });
  return unread;
};

export const markNotificationsRead = (which: { all: true } | { ids: readonly string[] }) =>
  api.post('/api/social/notifications/read', which, { failed: 'failure.request' });

export const fetchSocialPrivacy = (signal?: AbortSignal): Promise<SocialPrivacy> =>
  api.get('/api/social/me/privacy', { read: privacy, signal, failed: 'failure.request' });

export const updateSocialPrivacy = (changes: Partial<SocialPrivacy>): Promise<SocialPrivacy> =>
  api.put('/api/social/me/privacy', changes, { read: privacy, failed: 'discover.updateFailed' });

export const fetchSocialNews = (
  kind: SocialNewsKind,
  language: 'en' | 'zh',
  { cursor, signal }: Asked = {},
) =>
  api.get('/api/social/news', {
    read: pageOf(newsItem),
    query: { kind, limit: MOST_A_PAGE, language, cursor },
    signal,
    failed: kind === 'flash' ? 'discover.loadNewsFailed' : 'discover.loadArticlesFailed',
  });

export const fetchSocialNewsDetail = (newsId: string, signal?: AbortSignal) =>
  api.get(of('news', newsId), { read: newsItem, signal, failed: 'discover.loadFailed' });
