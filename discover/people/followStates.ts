import type { InfiniteData } from '@tanstack/react-query';
import { updateCachedNotifications } from '@/discover/notices/notificationsQuery';
import { updateAuthorFollowing } from '@/discover/posts/postCache';
import type { SocialCursorPage } from '@/foundation/api/social/socialCalls';
import { followChange } from '@/foundation/people/follow';
import { queryClient, restartReads } from '@/foundation/query/queryClient';

export interface ListedUser {
  userId: string;
  name: string;
  profileImage: string | null;
  following: boolean;
  /** Shown in place of the id. */
  about?: string | null;
}

/** The query keys of the lists of people. */
export const USER_LIST_KEYS = {
  lists: ['social', 'people'],
  found: ['social', 'foundPerson'],
  suggested: ['social', 'suggested'],
} as const;

type Pages = InfiniteData<SocialCursorPage<ListedUser>>;

/**
 * Updates everywhere whether a person is followed. Lists keep their row until they are read again; only the suggestions
 * lose people who are followed.
 */
function updateCachedFollowState(userId: string, following: boolean): void {
  const changed = <T extends ListedUser>(person: T) =>
    person.userId === userId ? { ...person, following } : person;
  queryClient.setQueriesData<Pages>(
    { queryKey: USER_LIST_KEYS.lists },
    (data) =>
      data && {
        ...data,
        pages: data.pages.map((page) => ({ ...page, items: page.items.map(changed) })),
      },
  );
  restartReads(USER_LIST_KEYS.lists);
  queryClient.setQueriesData<ListedUser | null>(
    { queryKey: USER_LIST_KEYS.found },
    (person) => person && changed(person),
  );
  queryClient.setQueriesData<ListedUser[]>({ queryKey: USER_LIST_KEYS.suggested }, (people) =>
    following ? people?.filter((person) => person.userId !== userId) : people,
  );
  updateCachedNotifications((notice) =>
    notice.actor.userId === userId ? { ...notice, following } : notice,
  );
  updateAuthorFollowing(userId, following);
}

export const syncFollowStates = () =>
  followChange.subscribe(() => {
    const change = followChange.get();
    if (change) updateCachedFollowState(change.userId, change.following);
  });
