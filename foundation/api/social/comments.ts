import { idempotencyHeaders } from '@/foundation/api/idempotentCall';
import * as z from 'zod/mini';
import { count, id, listOf, maybeText, text } from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import {
  type PageOptions,
  MOST_A_PAGE,
  pageQuery,
  pageOf,
  person,
  reward,
  socialPath,
  wholeCount,
} from './socialCalls';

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

/** Pages count from 1. */
export const fetchSocialComments = (postId: string, page = 1, signal?: AbortSignal) =>
  api.get(socialPath('posts', postId, '/comments'), {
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
  idempotencyKey?: string,
) =>
  api.post(
    socialPath('posts', postId, '/comments'),
    { body: body.trim(), parentId },
    {
      read: z.object({ ...comment.shape, commentCount: wholeCount, reward }),
      headers: idempotencyHeaders(idempotencyKey),
      failed: 'discover.commentFailed',
    },
  );

export const fetchSocialUserReplies = (userId: string, { cursor, signal }: PageOptions = {}) =>
  api.get(socialPath('users', userId, '/replies'), {
    read: pageOf(userReply),
    query: pageQuery(cursor),
    signal,
    failed: 'discover.loadRepliesFailed',
  });
