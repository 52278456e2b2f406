import { queryOptions } from '@tanstack/react-query';
import { getUserProfileById } from '@/foundation/api/account/people';
import type { SocialAuthor } from '@/foundation/api/social/posts.types';
import type { AuthUser } from '@/foundation/session/session.types';

/** A person's present name and description. Pages don't wait for it. */
export const userDetailsQuery = (userId: string) =>
  queryOptions({
    queryKey: ['social', 'person', userId],
    queryFn: () => getUserProfileById(userId),
    retry: false,
  });

/** What a person's record says of them as an author: their posts may have an older name and picture. */
export function presentAuthor(person: AuthUser | undefined): Partial<SocialAuthor> {
  const name = person?.name?.trim();
  const profileImage = person?.profileImage?.trim();
  return { ...(name && { name }), ...(profileImage && { profileImage }) };
}
