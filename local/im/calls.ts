import { TYPES } from '@/platform/im/constants';
import type { CallName, ServiceCalls } from '@/platform/im/protocol';
import type { Conversations } from './conversations';
import type { Groups } from './groups';
import type { Messages } from './messages';
import type { People } from './people';

type Handlers = {
  [Name in Exclude<CallName, 'login' | 'logout'>]: (
    user: string,
    request: ServiceCalls[Name]['request'],
  ) => ServiceCalls[Name]['result'];
};

/** Answers with nothing but that it is done. */
const done = (work: unknown): null => (void work, null);

/** What a signed-in person can ask of the service. */
export function createCalls(
  people: People,
  conversations: Conversations,
  messages: Messages,
  groups: Groups,
): Handlers {
  return {
    sendMessage: (user, message) => messages.send(user, message),
    revokeMessage: (user, { ID, conversationID }) => messages.revoke(user, conversationID, ID),
    deleteMessages: (user, { conversationID, IDs }) =>
      done(messages.hide(user, conversationID, IDs)),
    getMessages: (user, request) => messages.page(user, request),
    downloadMerger: (user, { ID, conversationID }) => messages.openMerger(user, conversationID, ID),
    searchMessages: (user, request) => messages.search(user, request),

    getConversations: (user) => conversations.list(user),
    getConversation: (user, { conversationID }) => conversations.open(user, conversationID),
    readConversation: (user, { conversationID }) => done(conversations.read(user, conversationID)),
    markConversations: (user, { conversationIDList, enableMark }) =>
      done(conversations.mark(user, conversationIDList, enableMark)),
    pinConversation: (user, { conversationID, isPinned }) =>
      done(conversations.pin(user, conversationID, isPinned)),
    deleteConversation: (user, { conversationID }) =>
      done(conversations.clear(user, conversationID, true)),
    clearHistory: (user, { conversationID }) =>
      done(conversations.clear(user, conversationID, false)),
    setRemindType: (user, { conversationIDList, messageRemindType }) =>
      done(conversations.setRemindType(user, conversationIDList, messageRemindType)),
    setReceiveOption: (user, { option }) => done(people.setReceiveOption(user, option)),

    getProfiles: (_user, { userIDList }) =>
      userIDList.flatMap((userID) => people.profileOf(userID) ?? []),
    updateMyProfile: (user, change) => people.updateProfile(user, change),

    getFriends: (user) => people.friendsOf(user),
    checkFriends: (user, { userIDList }) => people.check(user, userIDList),
    updateFriend: (user, { userID, remark }) => people.remark(user, userID, remark),
    deleteFriends: (user, { userIDList, type }) =>
      done(people.unfriend(user, userIDList, type === TYPES.SNS_DELETE_TYPE_BOTH)),
    getFriendApplications: (user) => people.applicationsOf(user),
    readFriendApplications: (user) => done(people.readApplications(user)),
    acceptFriend: (user, request) => done(people.accept(user, request)),
    refuseFriend: (user, { userID }) => done(people.dropApplication(user, userID, false)),
    deleteFriendApplication: (user, { userID, type }) =>
      done(people.dropApplication(user, userID, type === TYPES.SNS_APPLICATION_SENT_BY_ME)),
    getBlocked: (user) => people.blockedBy(user),
    block: (user, { userIDList }) => people.block(user, userIDList),
    unblock: (user, { userIDList }) => people.unblock(user, userIDList),

    getGroups: (user) => groups.of(user),
    getGroup: (user, { groupID }) => groups.get(user, groupID),
    createGroup: (user, request) => groups.create(user, request),
    joinGroup: (user, { groupID, applyMessage }) => groups.join(user, groupID, applyMessage),
    quitGroup: (user, { groupID }) => done(groups.quit(user, groupID)),
    dismissGroup: (user, { groupID }) => done(groups.dismiss(user, groupID)),
    updateGroup: (user, change) => groups.update(user, change),
    changeGroupOwner: (user, { groupID, newOwnerID }) =>
      done(groups.changeOwner(user, groupID, newOwnerID)),
    getMembers: (user, request) => groups.members(user, request),
    getMemberProfiles: (user, { groupID, userIDList }) =>
      groups.memberProfiles(user, groupID, userIDList),
    addMembers: (user, { groupID, userIDList }) => groups.add(user, groupID, userIDList),
    deleteMembers: (user, { groupID, userIDList }) =>
      done(groups.remove(user, groupID, userIDList)),
    setMemberRole: (user, request) => done(groups.setRole(user, request)),
    muteMember: (user, request) => done(groups.mute(user, request)),
    setNameCard: (user, { groupID, userID = user, nameCard }) =>
      done(groups.setNameCard(user, groupID, userID, nameCard)),
    getGroupApplications: (user) => groups.applications(user),
    handleGroupApplication: (user, request) => done(groups.answerApplication(user, request)),
  };
}
