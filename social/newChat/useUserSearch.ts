import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { searchUserByKeyword } from '@/foundation/api/account/people';
import { errorReason } from '@/foundation/errors/errorReason';
import type { Person } from '@/foundation/ui/people/UserRow';
import { StoreName } from '@/platform/im/constants';
import { TUIUserService } from '@/platform/im/engine';
import type { UserProfile } from '@/platform/im/models/people';

export const personFromProfile = ({
  userID,
  nick,
  avatar,
  selfSignature,
}: UserProfile): Person => ({
  userID,
  name: nick || userID,
  avatar,
  about: selfSignature,
});

/** Adds a person to the selection, or removes them. */
export function withUserToggled(chosen: readonly Person[], user: Person): readonly Person[] {
  const rest = chosen.filter(({ userID }) => userID !== user.userID);
  return rest.length < chosen.length ? rest : [...chosen, user];
}

const filterByName = (people: readonly Person[], keyword: string) =>
  people.filter(({ name }) => name.toLowerCase().includes(keyword.toLowerCase()));

/** Finds people by Vorna ID, e-mail address or account number, else by the chat service's id. */
async function findUsers(keyword: string): Promise<readonly Person[]> {
  const found = await searchUserByKeyword(keyword);
  if (found) {
    const { imUserId: userID, name, profileImage, vornaId, description } = found;
    const about = vornaId ? `@${vornaId}` : (description ?? '');
    return [{ userID, name: name || userID, avatar: profileImage ?? '', about }];
  }
  try {
    const { data } = await TUIUserService.getUserProfile({ userIDList: [keyword] });
    return data.map(personFromProfile);
  } catch (error) {
    // The service refuses invalid ids: nobody has them. Other errors don't tell whether anybody was found.
    if (errorReason(error) === 'refused') return [];
    throw error;
  }
}

/** Finds friends while the user types, and other people once they submit the search. */
export function useUserSearch(friends: readonly Person[]) {
  const me = useEngineData(StoreName.USER, 'userProfile');
  const [typed, setTyped] = useState('');
  const [asked, setAsked] = useState('');
  // Ids are shown with an "@" in front.
  const keyword = typed.trim().replace(/^@/, '');
  const { data, error, isFetching, refetch } = useQuery({
    queryKey: ['people', 'search', asked],
    queryFn: () => findUsers(asked),
    enabled: asked !== '',
  });
  const known = filterByName(friends, keyword);
  // Leaves out the user, who can't be their own friend or chat partner.
  const listed = new Set([me?.userID, ...known.map(({ userID }) => userID)]);
  const others = (data ?? []).filter(({ userID }) => !listed.has(userID));
  const edit = (text: string) => {
    setTyped(text);
    setAsked('');
  };
  return {
    keyword: typed,
    shown: [...known, ...others],
    isSearching: isFetching,
    isSearched: asked !== '',
    error: isFetching ? null : error,
    clear: () => edit(''),
    edit,
    search: () => (asked === keyword && keyword ? void refetch() : setAsked(keyword)),
  };
}

export type UserSearchState = ReturnType<typeof useUserSearch>;
