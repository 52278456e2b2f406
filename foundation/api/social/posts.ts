import { idempotencyHeaders } from '@/foundation/api/idempotentCall';
import * as z from 'zod/mini';
import {
  flag,
  id,
  listOf,
  transformed,
  maybeText,
  type Schema,
  text,
} from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import type {
  PostMedia,
  PostSettings,
  PostVisibility,
  SocialAuthor,
  SocialPost,
} from './posts.types';
import { type PageOptions, pageQuery, pageOf, reward, socialPath, wholeCount } from './socialCalls';
import type { SocialTaskReward } from './reward';

/** "following" are the posts of those whom one follows, "global" is the public square. */
export type SocialFeedKind = 'following' | 'global';

const firstFilled = (...names: string[]) => names.map((name) => name.trim()).find(Boolean);
const author: Schema<SocialAuthor> = transformed(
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
  repostOf: z.catch(z.nullable(z.lazy((): Schema<SocialPost> => repostedPost)), null),
} satisfies Record<keyof SocialPost, unknown>;
const socialPost: Schema<SocialPost> = z.object(postFields);
const nobody = { userId: '', name: '', profileImage: null, isOfficial: false, following: null };
/** A reposted post that is gone may come without its author. */
const repostedPost: Schema<SocialPost> = z.object({
  ...postFields,
  author: z.catch(author, nobody),
});

/** A new post, and what it has earned. */
export interface MadePost {
  post: SocialPost;
  reward?: SocialTaskReward;
}

/** An answer without the post's id and author means that nothing was published, whatever its status. */
const madePost: Schema<MadePost> = transformed(
  z.object({
    ...postFields,
    author: author.check(z.refine(({ userId }: SocialAuthor) => userId !== '')),
    reward,
  }),
  ({ reward: earned, ...post }) => ({ post, reward: earned }),
);

export const socialPostPage = pageOf(socialPost);

const likeResult = z.object({ liked: flag, likeCount: wholeCount, reward });

export const fetchSocialFeed = (kind: SocialFeedKind, { cursor, signal }: PageOptions = {}) =>
  api.get(`/api/social/feed/${kind}`, {
    read: socialPostPage,
    query: pageQuery(cursor),
    signal,
    failed: 'discover.loadPostsFailed',
  });

export const fetchSocialPost = (postId: string, signal?: AbortSignal) =>
  api.get(socialPath('posts', postId), {
    read: socialPost,
    signal,
    failed: 'discover.loadPostFailed',
  });

export interface PostDraft extends PostSettings {
  media?: readonly PostMedia[];
  /** Sent again with the same one, it is published once. */
  idempotencyKey?: string;
  signal?: AbortSignal;
}

/** Publishes words, pictures or both. */
export function createSocialPost(body: string, draft: PostDraft): Promise<MadePost> {
  const { media: pictures = [], idempotencyKey, signal, ...settings } = draft;
  const words = body.trim();
  return api.post(
    '/api/social/posts',
    {
      ...(words && { body: words }),
      ...(pictures.length > 0 && { media: pictures }),
      ...settings,
    },
    {
      read: madePost,
      headers: idempotencyHeaders(idempotencyKey),
      signal,
      failed: 'discover.publishFailed',
    },
  );
}

/** `idempotencyKey` as for a post of one's own. */
export function repostSocialPost(
  postId: string,
  body = '',
  idempotencyKey = '',
): Promise<MadePost> {
  const words = body.trim();
  const sent = words ? { body: words } : {};
  return api.post(socialPath('posts', postId, '/repost'), sent, {
    read: madePost,
    headers: idempotencyHeaders(idempotencyKey),
    failed: 'discover.publishFailed',
  });
}

export const deleteSocialPost = (postId: string) =>
  api.delete(socialPath('posts', postId), { failed: 'discover.deleteFailed' });

export const updateSocialPostVisibility = (postId: string, wanted: PostVisibility) =>
  api.patch(
    socialPath('posts', postId, '/visibility'),
    { visibility: wanted },
    {
      read: z.object({ visibility: z.catch(visibility, wanted) }),
      failed: 'discover.updateFailed',
    },
  );

export const reportSocialPostView = (postId: string) =>
  api.post(socialPath('posts', postId, '/view'), undefined, {
    read: z.object({ viewCount: wholeCount }),
    failed: 'failure.request',
  });

/** Likes, or takes it back. */
export const toggleSocialLike = (postId: string) =>
  api.post(socialPath('posts', postId, '/like'), undefined, {
    read: likeResult,
    failed: 'discover.likeFailed',
  });

export const fetchSocialUserPosts = (userId: string, { cursor, signal }: PageOptions = {}) =>
  api.get(socialPath('users', userId, '/posts'), {
    read: socialPostPage,
    query: pageQuery(cursor),
    signal,
    failed: 'discover.loadPostsFailed',
  });
