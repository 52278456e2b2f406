/*
 * Holds the open group's profile and member list in the store and passes group requests on to the
 * session's chat. Members are read in pages, and the store's list and its isCompleted flag decide
 * where the next reading starts and whether one is needed. Own changes go through a helper that
 * reads the touched members again. Because the user may switch groups or log out while an answer
 * is under way, each store write after a wait first checks that the group is still the current
 * one.
 */
import { singleFlight } from '@/foundation/flow/singleFlight';
import type { GroupChange } from '@/platform/im/client/chat.types';
import { ChatError } from '@/platform/im/client/chatError';
import { ERROR_CODE, StoreName } from '@/platform/im/constants';
import type { GroupService } from '@/platform/im/engine/engine.types';
import {
  requireSession,
  type EngineContext,
  type EngineSession,
} from '@/platform/im/engine/engineContext';
import type { Group, GroupMember } from '@/platform/im/models/groups';

/**
 * Asked for per request. The offset moves on by what really came, so a shorter page leaves no gap.
 */
const MEMBER_PAGE = 200;

export interface OwnGroupService extends GroupService {
  /** Takes over changed groups, when one of them is the current one. */
  put(groups: readonly Group[]): void;
  /** Fetches these members of the current group again, after they joined, left or changed; without any, all of them. */
  refreshMembers(groupID: string, userIDList: readonly string[]): Promise<void>;
}

export function createGroupService(context: EngineContext): OwnGroupService {
  const { store } = context;
  // No open group is stored as '', so without the first test an empty ID would count as the
  // current group.
  const isCurrent = (groupID: string) =>
    groupID !== '' && store.getData(StoreName.GRP, 'currentGroupID') === groupID;
  // Reads the store on each call, so after a wait it gives the list as it is then, not as it was
  // before.
  const members = () => store.getData(StoreName.GRP, 'currentGroupMemberList');

  const put = (groups: readonly Group[]) => {
    // The store has room for one group only; all others in the list are passed over.
    const current = groups.find((group) => isCurrent(group.groupID));
    if (current) store.set(StoreName.GRP, 'currentGroup', current);
  };

  // The caller gets the answer for any group, but the store takes it only for the current one and
  // only while the same session lasts.
  const readProfile = async (groupID: string) => {
    const session = requireSession(context);
    const answer = await session.chat.getGroupProfile({ groupID });
    if (context.session() === session) put([answer.data.group]);
    return answer;
  };

  // With IDs, replaces those members where they stand and drops the ones the answer lacks. From a,
  // b, c with b and d asked for and only d returned, a complete list becomes a, c, d, an
  // incomplete one a, c.
  const refreshMembers = async (groupID: string, userIDList: readonly string[]) => {
    if (userIDList.length === 0) return readAgain(groupID);
    const session = requireSession(context);
    const { data } = await session.chat.getGroupMemberProfile({ groupID, userIDList });
    if (context.session() !== session || !isCurrent(groupID)) return;
    const fresh = new Map(data.memberList.map((member) => [member.userID, member]));
    // Taken after the wait, so a member that another reading has added meanwhile isn't appended
    // twice.
    const known = new Set(members().map((member) => member.userID));
    const isComplete = store.getData(StoreName.GRP, 'isCompleted');
    store.set(StoreName.GRP, 'currentGroupMemberList', [
      ...members().flatMap((member) =>
        userIDList.includes(member.userID) ? (fresh.get(member.userID) ?? []) : member,
      ),
      // Newcomers stand at the end; while pages are missing they come with the last one.
      ...(isComplete ? data.memberList.filter((member) => !known.has(member.userID)) : []),
    ]);
  };

  /** Pages of members from a place on, as long as more are wanted. */
  const readMembers = async (
    { chat }: EngineSession,
    groupID: string,
    from: number,
    isMoreWanted: (read: number) => boolean,
  ) => {
    const memberList: GroupMember[] = [];
    let isCompleted = false;
    // At least one page is read. From 200 on, a full first page makes the next offset 400. An
    // empty page counts as the end, or the same offset would be asked for again and again.
    do {
      const offset = from + memberList.length;
      const { data } = await chat.getGroupMemberList({ groupID, count: MEMBER_PAGE, offset });
      memberList.push(...data.memberList);
      isCompleted = data.isCompleted || data.memberList.length === 0;
    } while (!isCompleted && isMoreWanted(memberList.length));
    return { memberList, isCompleted };
  };

  /** As many members as are known. */
  const readAgain = async (groupID: string) => {
    // When no members have been loaded there is nothing to renew; the first page is left to
    // loadMembers.
    if (!isCurrent(groupID) || members().length === 0) return;
    const session = requireSession(context);
    const isWhole = store.getData(StoreName.GRP, 'isCompleted');
    // A complete list is read to its end again, so it stays complete if the group has grown.
    // Otherwise reading stops once the known length is reached: with 350 known, two full pages
    // give 400 and that is enough.
    const isMoreWanted = (read: number) => isWhole || read < members().length;
    const { memberList, isCompleted } = await readMembers(session, groupID, 0, isMoreWanted);
    if (context.session() !== session || !isCurrent(groupID)) return;
    // List and flag change together, since loadMembers takes a set flag to mean that the list
    // needs no more pages.
    store.together(() => {
      store.set(StoreName.GRP, 'currentGroupMemberList', memberList);
      store.set(StoreName.GRP, 'isCompleted', isCompleted);
    });
  };

  // Reads on from the end of the known list, by one page or to the end. For the current group the
  // result is the whole list so far, for another group just the pages read now.
  const loadMembers = singleFlight(
    async (groupID: string, toTheEnd: boolean) => {
      const session = requireSession(context);
      if (isCurrent(groupID) && store.getData(StoreName.GRP, 'isCompleted')) {
        return { memberList: members(), isCompleted: true };
      }
      // The store knows nothing of another group's members, so those are read from the start and
      // go to the caller alone.
      const offset = isCurrent(groupID) ? members().length : 0;
      const read = await readMembers(session, groupID, offset, () => toTheEnd);
      if (context.session() !== session || !isCurrent(groupID)) return read;
      const { isCompleted } = read;
      // Pages can overlap when people join or leave between two readings. Keyed by ID, a member
      // keeps the first place and takes the newer data: a, b and then b, c give a, b, c with the
      // later b.
      const all = new Map<string, GroupMember>();
      for (const member of [...members(), ...read.memberList]) all.set(member.userID, member);
      store.together(() => {
        store.set(StoreName.GRP, 'currentGroupMemberList', [...all.values()]);
        store.set(StoreName.GRP, 'isCompleted', isCompleted);
      });
      return { memberList: members(), isCompleted };
    },
    // The length is part of the key, so that a listener can ask for the next page at once.
    (groupID, toTheEnd) => `${groupID} ${members().length} ${toTheEnd}`,
  );

  /** The store shows the outcome of one's own change at once, not only when its event comes. */
  const thenRefresh = async <T>(
    change: Promise<T>,
    groupID: string,
    userIDList: readonly string[],
  ): Promise<T> => {
    // A refused change rejects here, so nothing is read again and the caller gets the error.
    const answer = await change;
    if (isCurrent(groupID)) {
      // The change itself has succeeded; its event brings what this reading misses.
      await refreshMembers(groupID, userIDList).catch((error: unknown) =>
        console.warn('[IM] members not read again', groupID, error),
      );
    }
    return answer;
  };
  const chat = () => requireSession(context).chat;

  return {
    put,
    refreshMembers,
    // Empties the old group's data before the new profile is asked for, so they never stand under
    // the new ID. Choosing the current group again keeps its members and only renews the profile.
    async switchGroup(groupID) {
      if (!isCurrent(groupID)) {
        store.together(() => {
          store.set(StoreName.GRP, 'currentGroupID', groupID);
          store.set(StoreName.GRP, 'currentGroup', undefined);
          store.set(StoreName.GRP, 'currentGroupMemberList', []);
          store.set(StoreName.GRP, 'isCompleted', false);
        });
      }
      if (!groupID) return;
      try {
        await readProfile(groupID);
      } catch (error) {
        // A dissolved group can still be looked at; it just has no profile any more.
        if (!(error instanceof ChatError) || error.code !== ERROR_CODE.GROUP_NOT_FOUND) throw error;
      }
    },
    getGroupProfile: ({ groupID }) => readProfile(groupID),
    // The code is set here because a complete list is answered from the store, without a request.
    async getGroupMemberList({ groupID, toTheEnd = false }) {
      return { code: 0, data: await loadMembers(groupID, toTheEnd) };
    },
    async updateGroupProfile(change: GroupChange) {
      // If the reading afterwards fails, the caller still gets this answer, as the update itself
      // went through.
      const answer = await chat().updateGroupProfile(change);
      // An answer that comes on a new line may be older than what others have changed since.
      await readProfile(change.groupID).catch((error: unknown) =>
        console.warn('[IM] group not read again', change.groupID, error),
      );
      return answer;
    },
    // Being async, these turn an error thrown by requireSession into a rejected promise, so
    // callers have one way of failure to handle.
    createGroup: async (request) => chat().createGroup(request),
    joinGroup: async (request) => chat().joinGroup(request),
    quitGroup: async (groupID) => chat().quitGroup(groupID),
    dismissGroup: async (groupID) => chat().dismissGroup(groupID),
    getGroupMemberProfile: async (request) => chat().getGroupMemberProfile(request),
    async changeGroupOwner(request) {
      const { groupID, newOwnerID } = request;
      // The handover changes two members, the new owner and the user who gives the group away, so
      // both are read again.
      const people = [newOwnerID, chat().getMyUserID()];
      const answer = await thenRefresh(chat().changeGroupOwner(request), groupID, people);
      if (isCurrent(groupID)) await readProfile(groupID);
      return answer;
    },
    addGroupMember: async (request) =>
      thenRefresh(chat().addGroupMember(request), request.groupID, request.userIDList),
    // Whoever is gone from the answer of the second reading falls out of the list.
    deleteGroupMember: async (request) =>
      thenRefresh(chat().deleteGroupMember(request), request.groupID, request.userIDList),
    setGroupMemberRole: async (request) =>
      thenRefresh(chat().setGroupMemberRole(request), request.groupID, [request.userID]),
    setGroupMemberMuteTime: async (request) =>
      thenRefresh(chat().setGroupMemberMuteTime(request), request.groupID, [request.userID]),
    async setGroupMemberNameCard(request) {
      // Without a userID the user's own card is meant. It is filled in here because the refresh
      // needs the ID as well.
      const userID = request.userID ?? chat().getMyUserID();
      const change = chat().setGroupMemberNameCard({ ...request, userID });
      const answer = await thenRefresh(change, request.groupID, [userID]);
      if (isCurrent(request.groupID)) await readProfile(request.groupID);
      return answer;
    },
  };
}
