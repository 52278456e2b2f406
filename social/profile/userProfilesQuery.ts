import { queryOptions } from '@tanstack/react-query';
import { TUIUserService } from '@/platform/im/engine';
import { personFromProfile } from '@/social/newChat/useUserSearch';

/** The chat service names this many people at a time. */
const MAX_PER_REQUEST = 100;

async function fetchUserProfiles(userIDs: readonly string[]) {
  const pages: Promise<Awaited<ReturnType<typeof TUIUserService.getUserProfile>>>[] = [];
  for (let at = 0; at < userIDs.length; at += MAX_PER_REQUEST) {
    pages.push(
      TUIUserService.getUserProfile({ userIDList: userIDs.slice(at, at + MAX_PER_REQUEST) }),
    );
  }
  const people = (await Promise.all(pages)).flatMap(({ data }) => data.map(personFromProfile));
  return new Map(people.map((person) => [person.userID, person]));
}

/** Names and pictures of many people, by their chat ids, asked for together. */
export const userProfilesQuery = (userIDs: readonly string[]) =>
  queryOptions({
    queryKey: ['im', 'profiles', userIDs],
    queryFn: () => fetchUserProfiles(userIDs),
    placeholderData: (before) => before,
  });
