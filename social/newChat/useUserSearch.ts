import { useState } from 'react';
import { searchUserByKeyword } from '@/foundation/api/userCentre';
import { latestOnly } from '@/foundation/flow/latestOnly';
import { TUIUserService } from '@/platform/im/engine';
import type { UserProfile } from '@/platform/im/models';

/** A person as the sheet lists them. */
export type ChatUserProfile = Pick<UserProfile, 'userID' | 'nick' | 'avatar' | 'selfSignature'>;

export const labelOf = ({ nick, userID }: ChatUserProfile) => nick || userID;

/** The same people with this one added, or without them when they were among them. */
export function toggledUser(
  chosen: readonly ChatUserProfile[],
  user: ChatUserProfile,
): readonly ChatUserProfile[] {
  const rest = chosen.filter(({ userID }) => userID !== user.userID);
  return rest.length < chosen.length ? rest : [...chosen, user];
}

/** By exact id among the shown people, then by name or public id, then by the chat service's id. */
async function findUsers(
  keyword: string,
  shown: readonly ChatUserProfile[],
): Promise<readonly ChatUserProfile[]> {
  if (!keyword) return [];
  const known = shown.find(({ userID }) => userID === keyword);
  if (known) return [known];
  const found = await searchUserByKeyword(keyword).catch(() => undefined);
  if (found) {
    const { imUserId, name, profileImage, description } = found;
    const user = { userID: imUserId, nick: name, avatar: profileImage ?? '' };
    return [{ ...user, selfSignature: description ?? '' }];
  }
  const answer = await TUIUserService.getUserProfile({ userIDList: [keyword] }).catch(() => null);
  return answer?.data ?? [];
}

/** The people of the sheet: friends, or what the last search has found. */
export function useUserSearch(friends: readonly ChatUserProfile[]) {
  const [newest] = useState(latestOnly);
  const [keyword, setKeyword] = useState('');
  const [found, setFound] = useState<readonly ChatUserProfile[] | null>(null);
  const [isSearching, setSearching] = useState(false);
  const shown = found ?? friends;

  const clear = () => {
    newest.begin();
    setKeyword('');
    setFound(null);
    setSearching(false);
  };
  return {
    keyword,
    shown,
    isSearching,
    isSearched: found !== null,
    clear,
    edit: (text: string) => (text ? setKeyword(text) : clear()),
    async search() {
      const isNewest = newest.begin();
      setSearching(true);
      const users = await findUsers(keyword.trim(), shown);
      if (!isNewest()) return;
      setFound(users);
      setSearching(false);
    },
  };
}

export type UserSearchState = ReturnType<typeof useUserSearch>;
