import type { SocialPost } from '@/foundation/api/social/posts.types';

/** Where a chain of reposts began: the post itself when it reposts nothing. */
export function repostRootOf(post: SocialPost): SocialPost {
  let root = post;
  while (root.repostOf) root = root.repostOf;
  return root;
}

const repostSegment = ({ author, body }: SocialPost) => `//@${author.name.trim()}:${body.trim()}`;

/** The texts of earlier reposts, which follow the text of the next one; the original post stays last. */
export function buildRepostChainText(post: SocialPost): string {
  if (!post.repostOf) return '';
  const root = repostRootOf(post);
  // Neither the author nor the words of a deleted post are known.
  const first = root.author.userId ? repostSegment(root) : '';
  const body = post.body.trim();
  const own = body.endsWith(first) ? body.slice(0, body.length - first.length).trim() : body;
  return `//@${post.author.name.trim()}:${own}${first}`;
}
