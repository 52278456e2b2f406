import { queryOptions } from '@tanstack/react-query';
import { TUIUserService } from '@/platform/im/engine';
import { personOf } from '@/social/newChat/useUserSearch';

/** The chat service names this many people at a time. */
const MOST_AT_ONCE = 100;

async function readProfiles(userIDs: readonly string[]) {
  const pages: Promise<Awaited<ReturnType<typeof TUIUserService.getUserProfile>>>[] = [];
  for (let at = 0; at < userIDs.length; at += MOST_AT_ONCE) {
    pages.push(TUIUserService.getUserProfile({ userIDList: userIDs.slice(at, at + MOST_AT_ONCE) }));
  }
  const people = (await Promise.all(pages)).flatMap(({ data }) => data.map(personOf));
  return new Map(people.map((person) => [person.userID, person]));
}

/** Names and pictures of many people, by their chat ids, asked for together. */
export const profilesQuery = (userIDs: readonly string[]) =>
  queryOptions({
    queryKey: ['im', 'profiles', userIDs],
    queryFn: () => readProfiles(userIDs),
    placeholderData: (before) => before,
  });
