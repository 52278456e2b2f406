import type { IMChat } from './chat.types';
import { done, withoutData, SEND_PATIENCE, type ChatConnection } from './chatConnection';

type GroupCalls = Pick<IMChat, Extract<keyof IMChat, `${string}Group${string}`>>;

/** Calls about groups, their members and the requests to join. */
export function createGroupCalls({ call }: ChatConnection): GroupCalls {
  return {
    getGroupList: async () => done({ groupList: await call('getGroups', null) }),
    getGroupProfile: async (request) =>
      done({ group: await call('getGroup', request, SEND_PATIENCE) }),
    createGroup: async (request) => done({ group: await call('createGroup', request) }),
    joinGroup: async (request) => done(await call('joinGroup', request)),
    quitGroup: (groupID) => withoutData(call('quitGroup', { groupID })),
    dismissGroup: (groupID) => withoutData(call('dismissGroup', { groupID })),
    updateGroupProfile: async (change) => done({ group: await call('updateGroup', change) }),
    changeGroupOwner: (request) => withoutData(call('changeGroupOwner', request)),
    getGroupMemberList: async ({ groupID, count = 100, offset = 0 }) =>
      done(await call('getMembers', { groupID, count, offset })),
    getGroupMemberProfile: async (request) =>
      done({ memberList: await call('getMemberProfiles', request, SEND_PATIENCE) }),
    addGroupMember: async (request) => done(await call('addMembers', request)),
    deleteGroupMember: (request) => withoutData(call('deleteMembers', request)),
    setGroupMemberRole: (request) => withoutData(call('setMemberRole', request)),
    setGroupMemberMuteTime: (request) => withoutData(call('muteMember', request)),
    setGroupMemberNameCard: (request) => withoutData(call('setNameCard', request)),
    getGroupApplicationList: async () =>
      done({ applicationList: await call('getGroupApplications', null) }),
    handleGroupApplication({ handleAction, handleMessage, application }) {
      const { groupID, messageKey } = application;
      const request = { groupID, messageKey, handleAction, handleMessage };
      return withoutData(call('handleGroupApplication', request));
    },
  };
}
