import type { InfiniteData } from '@tanstack/react-query';
import { changeNotices } from '@/discover/notices/noticesQuery';
import { markFollowed } from '@/discover/posts/changePosts';
import type { SocialCursorPage } from '@/foundation/api/social/socialCalls';
import { followChange } from '@/foundation/people/follow';
import { queryClient } from '@/foundation/query/queryClient';

export interface ShownPerson {
  userId: string;
  name: string;
  profileImage: string | null;
  following: boolean;
  /** Stands in the place of the id. */
  about?: string | null;
}

/** Those that a page lists one below the other, by their query's key. */
export const PEOPLE = {
  lists: ['social', 'people'],
  found: ['social', 'foundPerson'],
  suggested: ['social', 'suggested'],
} as const;

type Pages = InfiniteData<SocialCursorPage<ShownPerson>>;

/**
 * Shows whether somebody is followed now wherever they stand. Lists keep their row until they are read again; only
 * who is followed already is no suggestion.
 */
function showFollow(userId: string, following: boolean): void {
  const changed = <T extends ShownPerson>(person: T) =>
    person.userId === userId ? { ...person, following } : person;
  queryClient.setQueriesData<Pages>(
    { queryKey: PEOPLE.lists },
    (data) =>
      data && {
        ...data,
        pages: data.pages.map((page) => ({ ...page, items: page.items.map(changed) })),
      },
  );
  queryClient.setQueriesData<ShownPerson | null>(
    { queryKey: PEOPLE.found },
    (person) => person && changed(person),
  );
  queryClient.setQueriesData<ShownPerson[]>({ queryKey: PEOPLE.suggested }, (people) =>
    following ? people?.filter((person) => person.userId !== userId) : people,
  );
  changeNotices((notice) => (notice.actor.userId === userId ? { ...notice, following } : notice));
  markFollowed(userId, following);
}

export const keepFollows = () =>
  followChange.subscribe(() => {
    const change = followChange.get();
    if (change) showFollow(change.userId, change.following);
  });
