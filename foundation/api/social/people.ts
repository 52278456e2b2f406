import * as z from 'zod/mini';
import { queryOptions } from '@tanstack/react-query';
import { flag, id, maybeNumber, maybeText } from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import { type PageOptions, pageQuery, pageOf, person, reward, socialPath } from './socialCalls';

const profile = z.object({
  following: flag,
  /** Null where its owner keeps the list to themselves. */
  followerCount: maybeNumber,
  followingCount: z.optional(maybeNumber),
  postCount: z.optional(maybeNumber),
  listCountHiddenMode: z.optional(z.catch(z.enum(['dash', 'hide']), 'dash')),
});
/** Whether the user follows a person, and how many others do. */
export type SocialProfile = z.infer<typeof profile>;

const followResult = z.object({ following: flag, followerCount: maybeNumber, reward });
export type SocialFollowResult = z.infer<typeof followResult>;

const followUser = z.object({
  ...person.shape,
  userId: id,
  following: flag,
  about: z.optional(maybeText),
});
export type SocialFollowUser = z.infer<typeof followUser>;

export function toggleSocialFollow(
  userId: string,
  isFollowing: boolean,
): Promise<SocialFollowResult> {
  const path = socialPath('follow', userId);
  const call = { read: followResult, failed: 'discover.followFailed' } as const;
  return isFollowing ? api.delete(path, call) : api.post(path, undefined, call);
}

export const fetchSocialProfile = (userId: string, signal?: AbortSignal): Promise<SocialProfile> =>
  api.get(socialPath('users', userId, '/profile'), {
    read: profile,
    signal,
    failed: 'discover.loadProfileFailed',
  });

/** A person's profile with the user's follow state, which following and unfollowing keep up to date. */
export const socialProfileQuery = (userId: string) =>
  queryOptions({
    queryKey: ['social', 'profile', userId],
    queryFn: ({ signal }) => fetchSocialProfile(userId, signal),
  });

const followList =
  (kind: 'followers' | 'following') =>
  (userId: string, { cursor, signal }: PageOptions = {}) =>
    api.get(socialPath('users', userId, `/${kind}`), {
      read: pageOf(followUser),
      query: pageQuery(cursor),
      signal,
      failed: 'discover.loadListFailed',
    });
export const fetchSocialFollowers = followList('followers');
export const fetchSocialFollowing = followList('following');
