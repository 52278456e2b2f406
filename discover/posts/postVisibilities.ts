import type { PostVisibility } from '@/foundation/api/social/posts.types';

export const POST_VISIBILITIES: readonly PostVisibility[] = [
  'public',
  'mutual_follow',
  'fans',
  'private',
];
