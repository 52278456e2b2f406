import type { SocialComment } from '@/foundation/api/social/comments';

/** A comment with its answers, or an answer whose own comment isn't loaded yet. */
export interface CommentThread {
  root: SocialComment;
  replies: SocialComment[];
  isOrphan: boolean;
}

/** All threads in the order of their first comments, then the answers that found none. */
export function buildCommentThreads(comments: readonly SocialComment[]): CommentThread[] {
  const threads = new Map<string, CommentThread>();
  for (const root of comments) {
    if (!root.parentId) threads.set(root.id, { root, replies: [], isOrphan: false });
  }
  const orphans: CommentThread[] = [];
  for (const reply of comments) {
    if (!reply.parentId) continue;
    const thread = threads.get(reply.parentId);
    if (thread) thread.replies.push(reply);
    else orphans.push({ root: reply, replies: [], isOrphan: true });
  }
  return [...threads.values(), ...orphans];
}

/**
 * The comment that is answered. Answers always go into the thread of the first comment, so that threads stay two levels
 * deep.
 */
export interface CommentReplyTarget {
  comment: SocialComment;
  parentId: string;
}
export const replyTargetOf = (comment: SocialComment): CommentReplyTarget => ({
  comment,
  parentId: comment.parentId ?? comment.id,
});
