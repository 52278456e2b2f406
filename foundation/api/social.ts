import { queryOptions } from '@tanstack/react-query';
import * as z from 'zod/mini';
import { flag, maybeNumber } from '@/foundation/schemas/schemas';
import { api } from './client';

const standing = z.object({ following: flag, followerCount: maybeNumber });
/** Whether I follow somebody, and how many do. */
export type SocialStanding = z.infer<typeof standing>;

export const socialProfileQuery = (userId: string) =>
  queryOptions({
    queryKey: ['social', 'profile', userId],
    queryFn: ({ signal }) =>
      api.get(`/api/social/users/${encodeURIComponent(userId)}/profile`, {
        read: standing,
        signal,
        failed: 'live.error.followFailed',
      }),
  });

export function toggleSocialFollow(userId: string, isFollowing: boolean): Promise<SocialStanding> {
  const path = `/api/social/follow/${encodeURIComponent(userId)}`;
  const call = { read: standing, failed: 'live.error.followFailed' } as const;
  return isFollowing ? api.delete(path, call) : api.post(path, undefined, call);
}

export const createSocialPost = (body: string) =>
  api.post(
    '/api/social/posts',
    { body, visibility: 'public' },
    { failed: 'live.error.shareFailed' },
  );
