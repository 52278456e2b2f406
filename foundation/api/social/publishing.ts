/*
 * Sends posts and reposts, and finds out what became of them when the answer gets lost. Both
 * exports go through `publish`, which differs only in the sending call and the test that
 * recognises the post.
 */
import { confirmedChange } from '@/foundation/api/confirmedChange';
import { findNewRows } from '@/foundation/api/findNewRows';
import { myId } from '@/foundation/session/perAccount';
import {
  createSocialPost,
  fetchSocialUserPosts,
  repostSocialPost,
  type MadePost,
  type PostDraft,
} from './posts';
import type { SocialPost } from './posts.types';

/** Publishes a post or repost. After a lost answer it is searched among the user's own posts. */
async function publish(
  send: () => Promise<MadePost>,
  isIt: (post: SocialPost) => boolean,
): Promise<MadePost> {
  // Has to be awaited before anything is sent, so that the later search has a state from before to
  // compare with.
  const newPosts = await findNewRows(async () => (await fetchSocialUserPosts(myId() ?? '')).items);
  return confirmedChange(send, async () => {
    const post = (await newPosts()).find(isIt);
    return post && { post };
  });
}

/**
 * The body is compared trimmed: " hi " is found as "hi".
 */
export const publishPost = (body: string, draft: PostDraft): Promise<MadePost> =>
  publish(
    () => createSocialPost(body, draft),
    (post) => post.body === body.trim() && !post.repostOf,
  );

export const publishRepost = (postId: string, words: string, key: string): Promise<MadePost> =>
  publish(
    () => repostSocialPost(postId, words, key),
    ({ repostOf }) => repostOf?.id === postId,
  );
