import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { searchUserByKeyword } from '@/foundation/api/userCentre';
import type { Person } from '@/foundation/ui/people/UserRow';
import { TUIUserService } from '@/platform/im/engine';
import type { UserProfile } from '@/platform/im/models';

export const personOf = ({ userID, nick, avatar, selfSignature }: UserProfile): Person => ({
  userID,
  name: nick || userID,
  avatar,
  about: selfSignature,
});

/** The same people with this one added, or without them when they were among them. */
export function toggledUser(chosen: readonly Person[], user: Person): readonly Person[] {
  const rest = chosen.filter(({ userID }) => userID !== user.userID);
  return rest.length < chosen.length ? rest : [...chosen, user];
}

/** By exact id among the shown people, then by name or public id, then by the chat service's id. */
async function findUsers(keyword: string, shown: readonly Person[]): Promise<readonly Person[]> {
  if (!keyword) return [];
  const known = shown.find(({ userID }) => userID === keyword);
  if (known) return [known];
  const found = await searchUserByKeyword(keyword).catch(() => undefined);
  if (found) {
    const { imUserId: userID, name, profileImage, description } = found;
    return [{ userID, name: name || userID, avatar: profileImage ?? '', about: description ?? '' }];
  }
  const answer = await TUIUserService.getUserProfile({ userIDList: [keyword] }).catch(() => null);
  return (answer?.data ?? []).map(personOf);
}

/** The people of the sheet: friends, or what the last search has found. */
export function useUserSearch(friends: readonly Person[]) {
  const [keyword, setKeyword] = useState('');
  const [asked, setAsked] = useState<string | null>(null);
  const { data: found, isFetching: isSearching } = useQuery({
    queryKey: ['people', 'search', asked],
    queryFn: () => findUsers(asked ?? '', friends),
    enabled: asked !== null,
  });

  const clear = () => {
    setKeyword('');
    setAsked(null);
  };
  return {
    keyword,
    shown: found ?? friends,
    isSearching,
    isSearched: found !== undefined,
    clear,
    edit: (text: string) => (text ? setKeyword(text) : clear()),
    search: () => setAsked(keyword.trim()),
  };
}

export type UserSearchState = ReturnType<typeof useUserSearch>;
