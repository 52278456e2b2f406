import { useQuery } from '@tanstack/react-query';
import { getUserProfileById } from '@/foundation/api/account/people';
import type { SocialAuthor } from '@/foundation/api/social/posts.types';
import { useAuth } from '@/foundation/session/AuthProvider';
import { isMe } from '@/foundation/session/perAccount';
import type { AuthUser } from '@/foundation/session/session.types';

/** A person's present name and description. Pages don't wait for it. */
export function useUserDetails(userId: string): AuthUser | undefined {
  const { auth } = useAuth();
  const isOwn = isMe(userId);
  const { data } = useQuery({
    queryKey: ['social', 'person', userId],
    queryFn: () => getUserProfileById(userId),
    retry: false,
    enabled: !isOwn,
  });
  return isOwn ? auth?.user : data;
}

/** What a person's record says of them as an author: their posts may have an older name and picture. */
export function presentAuthor(person: AuthUser | undefined): Partial<SocialAuthor> {
  const name = person?.name?.trim();
  const profileImage = person?.profileImage?.trim();
  return { ...(name && { name }), ...(profileImage && { profileImage }) };
}
