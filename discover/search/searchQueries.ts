import { queryOptions } from '@tanstack/react-query';
import { USER_LIST_KEYS, type ListedUser } from '@/discover/people/followStates';
import type { PostPages } from '@/discover/posts/cursorPagination';
import { fetchFeed } from '@/discover/posts/postQueries';
import { fetchSocialProfile } from '@/foundation/api/social/people';
import type { SocialPost } from '@/foundation/api/social/posts.types';
import { searchUserByKeyword } from '@/foundation/api/account/people';
import { isMe } from '@/foundation/session/perAccount';

const MAX_SUGGESTED_USERS = 5;
const MAX_SEARCHED_PAGES = 5;

/** Authors of recent posts whom the user doesn't follow yet. */
export const suggestedFollowsQuery = (me: string) =>
  queryOptions({
    queryKey: [...USER_LIST_KEYS.suggested, me],
    async queryFn({ signal }): Promise<ListedUser[]> {
      const { items } = await fetchFeed('global', { signal });
      const people = new Map<string, ListedUser>();
      for (const { author } of items) {
        const { userId, name, profileImage, following, about } = author;
        if (!userId || isMe(userId) || following) continue;
        people.set(userId, { userId, name, profileImage, about, following: false });
      }
      return [...people.values()].slice(0, MAX_SUGGESTED_USERS);
    },
    staleTime: 0,
  });

/** Finds a person by their Vorna ID; null when that fails, so that the search for posts goes on. */
export const searchUserQuery = (wanted: string) =>
  queryOptions({
    queryKey: [...USER_LIST_KEYS.found, wanted],
    async queryFn({ signal }): Promise<ListedUser | null> {
      const found = await searchUserByKeyword(wanted).catch(() => undefined);
      if (!found) return null;
      const { imUserId: userId, name, profileImage, description: about } = found;
      const profile = await fetchSocialProfile(userId, signal).catch(() => undefined);
      return { userId, name, profileImage, about, following: profile?.following ?? false };
    },
    staleTime: 0,
  });

/** Authors of the found posts whose name matches. */
export function findAuthorsByName(wanted: string, posts: readonly SocialPost[]): ListedUser[] {
  const words = wanted.toLocaleLowerCase();
  const people = new Map<string, ListedUser>();
  for (const { author } of posts) {
    const { userId, name, profileImage, following, about } = author;
    if (!userId || !name.toLocaleLowerCase().includes(words)) continue;
    people.set(userId, { userId, name, profileImage, about, following: following === true });
  }
  return [...people.values()];
}

const postMatches = ({ author, body }: SocialPost, wanted: string) =>
  `${author.name} @${author.name} ${body}`.toLocaleLowerCase().includes(wanted);

/** Searches the newest posts. The results are stored beside all other posts, so that likes update them, too. */
export const searchPostsQuery = (wanted: string) =>
  queryOptions({
    queryKey: ['social', 'posts', 'found', wanted],
    async queryFn({ signal }): Promise<PostPages> {
      const words = wanted.toLocaleLowerCase();
      const found = new Map<string, SocialPost>();
      let cursor: string | null = null;
      for (let page = 0; page < MAX_SEARCHED_PAGES && (page === 0 || cursor); page += 1) {
        const { items, nextCursor }: Awaited<ReturnType<typeof fetchFeed>> = await fetchFeed(
          'global',
          { cursor, signal },
        );
        for (const post of items) if (postMatches(post, words)) found.set(post.id, post);
        cursor = nextCursor;
      }
      return { pages: [{ items: [...found.values()], nextCursor: null }], pageParams: [null] };
    },
  });
