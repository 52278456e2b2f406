import { ERROR_CODE } from '@/platform/im/constants';
import type { UserProfile } from '@/platform/im/models/people';
import type { IMChat } from './chat.types';
import { ChatError } from './chatError';
import { done, withoutData, SEND_PATIENCE, type ChatConnection } from './chatConnection';

type PeopleCalls = Pick<
  IMChat,
  | 'getUserProfile'
  | 'getMyProfile'
  | 'updateMyProfile'
  | 'getFriendList'
  | 'getFriendProfile'
  | 'checkFriend'
  | 'updateFriend'
  | 'deleteFriend'
  | 'getFriendApplicationList'
  | 'setFriendApplicationRead'
  | 'acceptFriendApplication'
  | 'refuseFriendApplication'
  | 'deleteFriendApplication'
  | 'getBlacklist'
  | 'addToBlacklist'
  | 'removeFromBlacklist'
>;

/** Calls about profiles, friends and blocked people. */
export function createPeopleCalls(
  { userID, call }: ChatConnection,
  onOwnProfile: (profile: UserProfile) => void,
): PeopleCalls {
  return {
    getUserProfile: async ({ userIDList }) =>
      done(await call('getProfiles', { userIDList }, SEND_PATIENCE)),
    async getMyProfile() {
      const [profile] = await call('getProfiles', { userIDList: [userID] });
      if (!profile) throw new ChatError(ERROR_CODE.REFUSED_HERE, 'The own profile is missing');
      onOwnProfile(profile);
      return done(profile);
    },
    async updateMyProfile(change) {
      const profile = await call('updateMyProfile', change);
      onOwnProfile(profile);
      return done(profile);
    },

    getFriendList: async () => done(await call('getFriends', null)),
    async getFriendProfile({ userIDList }) {
      const friends = await call('getFriends', null);
      return done(friends.filter((friend) => userIDList.includes(friend.userID)));
    },
    async checkFriend(request) {
      const successUserIDList = await call('checkFriends', request, SEND_PATIENCE);
      return done({ successUserIDList, failureUserIDList: [] });
    },
    updateFriend: async (request) => done(await call('updateFriend', request)),
    deleteFriend: (request) => withoutData(call('deleteFriends', request)),
    getFriendApplicationList: async () => done(await call('getFriendApplications', null)),
    setFriendApplicationRead: () => withoutData(call('readFriendApplications', null)),
    acceptFriendApplication: (request) => withoutData(call('acceptFriend', request)),
    refuseFriendApplication: (request) => withoutData(call('refuseFriend', request)),
    deleteFriendApplication: (request) => withoutData(call('deleteFriendApplication', request)),
    getBlacklist: async () => done(await call('getBlocked', null)),
    addToBlacklist: async (request) => done(await call('block', request)),
    removeFromBlacklist: async (request) => done(await call('unblock', request)),
  };
}
