import { createSocialComment } from '@/foundation/api/social/comments';
import { createIdempotentCall } from '@/foundation/api/idempotentCall';

const sendOnce = createIdempotentCall();

/** Says something below a post, once: sent again because its answer was lost, it is known by its idempotency key. */
export const sendCommentOnce = (postId: string, words: string, parentId?: string) =>
  sendOnce(`${postId} ${parentId ?? ''} ${words}`, (key) =>
    createSocialComment(postId, words, parentId, key),
  );
