import type { PostVisibility } from '@/foundation/api/social';

export const VISIBILITIES: readonly PostVisibility[] = [
  'public',
  'mutual_follow',
  'fans',
  'private',
];
