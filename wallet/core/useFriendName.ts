import { useEngineData } from '@/foundation/chat/useEngineData';
import { StoreName } from '@/platform/im/constants';

/** What the user calls a friend; undefined for anybody else. */
export function useFriendName(userID: string | null | undefined): string | undefined {
  const friends = useEngineData(StoreName.FRIEND, 'friendList');
  const friend = userID ? friends.find((one) => one.userID === userID) : undefined;
  return friend && (friend.remark || friend.profile.nick || undefined);
}
