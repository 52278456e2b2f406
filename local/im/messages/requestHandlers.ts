/*
 * Turns each call of a phone into a call on one of the chat's parts. The handlers keep no state
 * and decide no rules: they take the fields out of the request, bring them into the order that the
 * part expects and pass on what it returns. The caller's id comes as an argument of its own, apart
 * from the request. Calls that have nothing to tell go through `done` and answer null. Nothing is
 * caught here, so an error thrown by a part reaches whoever called the handler. `search` comes in
 * as a finished handler and is used as it is.
 */
import { TYPES } from '@/platform/im/constants';
import type { Question } from '@/local/im/connections/requestSchemas';
import type { ServiceCalls } from '@/platform/im/protocol';
import type { Conversations } from './conversations';
import type { Devices } from '@/local/im/connections/devices';
import type { Friends } from '@/local/im/people/friends';
import type { Groups } from '@/local/im/groups/groups';
import type { Messages } from './messages';
import type { DoNotDisturb } from './doNotDisturb';
import type { Profiles } from '@/local/im/people/profiles';

/**
 * A name added to `Question` without a handler below fails to compile, and so does a handler whose
 * answer doesn't fit `ServiceCalls`.
 */
export type RequestHandlers = {
  [Name in Question]: (
    user: string,
    request: ServiceCalls[Name]['request'],
  ) => ServiceCalls[Name]['result'];
};

/** Answers null, for calls without a result. */
const done = (work: unknown): null => (void work, null);

/** The handlers of all calls that signed-in phones can make. */
export function createRequestHandlers(
  profiles: Profiles,
  friends: Friends,
  conversations: Conversations,
  messages: Messages,
  search: RequestHandlers['searchMessages'],
  groups: Groups,
  receiving: DoNotDisturb,
  devices: Devices,
): RequestHandlers {
  return {
    sendMessage: (user, message) => messages.send(user, message),
    // The conversation goes before the message, here as in `hide` and `openMerger`, although the
    // request names them the other way round.
    revokeMessage: (user, { ID, conversationID }) => messages.revoke(user, conversationID, ID),
    // `hide` has run before `done` gets its result, so an error thrown in it still comes out
    // instead of null.
    deleteMessages: (user, { conversationID, IDs }) =>
      done(messages.hide(user, conversationID, IDs)),
    getMessages: (user, request) => messages.page(user, request),
    downloadMerger: (user, { ID, conversationID }) => messages.openMerger(user, conversationID, ID),
    searchMessages: search,

    getConversations: (user, { after }) => conversations.list(user, after),
    getConversation: (user, { conversationID }) => conversations.open(user, conversationID),
    readConversation: (user, { conversationID, newest }) =>
      done(conversations.read(user, conversationID, newest)),
    markConversations: (user, { conversationIDList, enableMark }) =>
      done(conversations.mark(user, conversationIDList, enableMark)),
    pinConversation: (user, { conversationID, isPinned }) =>
      done(conversations.pin(user, conversationID, isPinned)),
    // Deleting a conversation and clearing its history differ only in the third argument of
    // `clear`: true here, false below. Both pass on its result, so neither goes through `done`.
    deleteConversation: (user, { conversationID, newest }) =>
      conversations.clear(user, conversationID, true, newest),
    clearHistory: (user, { conversationID, newest }) =>
      conversations.clear(user, conversationID, false, newest),
    setRemindType: (user, { conversationIDList, messageRemindType }) =>
      done(conversations.setRemindType(user, conversationIDList, messageRemindType)),
    getReceiveOption: (user) => profiles.receiveOptionOf(user),
    // The option is read from `profiles` but set through `receiving`, so that `choose` hears of
    // each change made by a phone.
    setReceiveOption: (user, { option }) => done(receiving.choose(user, option)),
    setPushToken: (user, { token }) => done(devices.setPushToken(user, token)),

    // People without a profile are left out. For three ids of which one is unknown, two profiles
    // come back, so readers must go by `userID` and not by position.
    getProfiles: (_user, { userIDList }) =>
      userIDList.flatMap((userID) => profiles.profileOf(userID) ?? []),
    updateMyProfile: (user, change) => profiles.updateProfile(user, change),

    getFriends: (user) => friends.friendsOf(user),
    checkFriends: (user, { userIDList }) => friends.check(user, userIDList),
    updateFriend: (user, { userID, remark }) => friends.remark(user, userID, remark),
    // Only this one type removes the friendship on both sides; with another value it is removed
    // one way.
    deleteFriends: (user, { userIDList, type }) =>
      done(friends.unfriend(user, userIDList, type === TYPES.SNS_DELETE_TYPE_BOTH)),
    getFriendApplications: (user) => friends.applicationsOf(user),
    readFriendApplications: (user) => done(friends.readApplications(user)),
    acceptFriend: (user, request) => done(friends.accept(user, request)),
    // Refusing is the case `false`: the application came from the other person.
    // `deleteFriendApplication` makes the same call when its type is not the one for sent
    // applications.
    refuseFriend: (user, { userID }) => done(friends.dropApplication(user, userID, false)),
    deleteFriendApplication: (user, { userID, type }) =>
      done(friends.dropApplication(user, userID, type === TYPES.SNS_APPLICATION_SENT_BY_ME)),
    getBlocked: (user) => friends.blockedBy(user),
    block: (user, { userIDList }) => friends.block(user, userIDList),
    unblock: (user, { userIDList }) => friends.unblock(user, userIDList),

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
    // Without a `userID` people set their own name card. The default steps in for undefined, not
    // for null.
    setNameCard: (user, { groupID, userID = user, nameCard }) =>
      done(groups.setNameCard(user, groupID, userID, nameCard)),
    getGroupApplications: (user) => groups.applications(user),
    handleGroupApplication: (user, request) => done(groups.answerApplication(user, request)),
  };
}
