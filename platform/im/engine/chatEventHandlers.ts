/*
 * Carries what the chat object reports into the stores, timelines and conversation book, and
 * fetches the lists that make up the starting state. Events and fetched answers for friends and
 * applications go through the same two functions, so both write the same keys. Message events end
 * in the chat service, revoked and read ones after a change of flags. The engine subscribes before
 * it reads, and hands in the set of known lists, which outlives a failed read so that the next try
 * asks only for the rest.
 */
import type {
  FriendApplicationList,
  IMChat,
  IMChatEvent,
  IMChatEvents,
} from '@/platform/im/client/chat.types';
import { EVENT, StoreName } from '@/platform/im/constants';
import type { EngineContext, EngineSession } from './engineContext';
import type { IMMessage } from '@/platform/im/models/messages';
import type { FriendRecord } from '@/platform/im/models/people';
import type { OwnChatService } from '@/platform/im/engine/services/chatService';
import type { OwnConversationService } from '@/platform/im/engine/services/conversationService';
import type { OwnGroupService } from '@/platform/im/engine/services/groupService';

interface Services {
  chatService: OwnChatService;
  conversationService: OwnConversationService;
  groupService: OwnGroupService;
}

/** Updates the stores when the chat object reports something. */
export function createChatEventHandlers(context: EngineContext, services: Services) {
  const { store, timelines, models, conversations } = context;
  const { chatService, conversationService, groupService } = services;

  // An empty friendList alone can't tell an account without friends from a list still to be read;
  // the flag set with it can.
  const showFriends = (friends: FriendRecord[]) =>
    store.together(() => {
      store.set(StoreName.FRIEND, 'friendList', friends);
      store.set(StoreName.FRIEND, 'isFriendListRead', true);
    });
  const showApplications = ({ friendApplicationList, unreadCount }: FriendApplicationList) =>
    store.together(() => {
      store.set(StoreName.FRIEND, 'friendApplicationList', friendApplicationList);
      store.set(StoreName.FRIEND, 'friendApplicationUnreadCount', unreadCount);
    });

  const revoked = ({ data }: IMChatEvents[typeof EVENT.MESSAGE_REVOKED]) =>
    data.flatMap(({ conversationID, ID, revoker }) => {
      // Only a message in a loaded timeline can be marked; other IDs yield nothing. The flags go
      // on a copy of the record, so the message in the timeline isn't changed here.
      const known = timelines.get(conversationID)?.byID.get(ID);
      return known ? { ...models.recordOf(known), isRevoked: true, revoker } : [];
    });

  /** Everything up to the sequence. A newer page may tell so first, of its own messages alone. */
  const readByPeer = ({ data }: IMChatEvents[typeof EVENT.MESSAGE_READ_BY_PEER]) => {
    // With data.sequence 7, outgoing messages of sequence 5 and 7 are marked and 8 is not. One
    // without a sequence counts as Infinity and stays unread.
    const messages = timelines.get(data.conversationID)?.messages ?? [];
    return messages
      .filter(({ flow, isPeerRead }) => flow === 'out' && !isPeerRead)
      .filter(({ sequence = Infinity }) => sequence <= data.sequence)
      .map((message): IMMessage => ({ ...models.recordOf(message), isPeerRead: true }));
  };

  return {
    /** Handles all events until the returned function is called. */
    follow(chat: IMChat): () => void {
      const ends: (() => void)[] = [];
      const hear = <E extends IMChatEvent>(event: E, tell: (news: IMChatEvents[E]) => void) => {
        chat.on(event, tell);
        // The same function object that went to on must go to off, so each pair is kept for the
        // returned function.
        ends.push(() => chat.off(event, tell));
      };
      // Messages without a sequence, such as call signals, are not stored and stand in no list.
      hear(EVENT.MESSAGE_RECEIVED, ({ data }) =>
        chatService.show(data.filter((message) => message.sequence !== undefined)),
      );
      hear(EVENT.MESSAGE_CHANGED, ({ data }) => chatService.show(data));
      hear(EVENT.MESSAGE_REVOKED, (news) => chatService.show(revoked(news)));
      hear(EVENT.MESSAGE_READ_BY_PEER, (news) => chatService.show(readByPeer(news)));
      hear(EVENT.MESSAGE_DELETED, ({ data }) => chatService.forget(data));
      hear(EVENT.CONVERSATION_LIST_UPDATED, ({ data }) => {
        // This comes before readOpen, as it may set the unread count of the open conversation to 0
        // and note that the service must still hear of it.
        conversations.put(data);
        conversationService.readOpen();
      });
      hear(EVENT.CONVERSATION_DELETED, ({ data }) => data.forEach(conversations.remove));
      hear(EVENT.GROUP_LIST_UPDATED, ({ data }) => groupService.put(data));
      hear(EVENT.GROUP_MEMBER_UPDATED, ({ data }) => {
        if (store.getData(StoreName.GRP, 'currentGroupID') !== data.groupID) return;
        groupService
          .refreshMembers(data.groupID, data.userIDList)
          .catch((error: unknown) => console.warn('[IM] members not read again', error));
      });
      hear(EVENT.PROFILE_UPDATED, ({ data }) => {
        // The news may hold profiles of other users; only the one of the signed-in user goes into
        // userProfile.
        const mine = data.find((profile) => profile.userID === chat.getMyUserID());
        if (mine) store.set(StoreName.USER, 'userProfile', mine);
      });
      hear(EVENT.FRIEND_LIST_UPDATED, ({ data }) => showFriends(data));
      hear(EVENT.FRIEND_APPLICATION_LIST_UPDATED, ({ data }) => showApplications(data));
      hear(EVENT.BLACKLIST_UPDATED, ({ data }) => store.set(StoreName.FRIEND, 'blacklist', data));
      return () => ends.forEach((end) => end());
    },

    /**
     * Reads the lists that aren't among the known ones; each shows as soon as it is there. Returns whether all are known
     * by the end.
     */
    async readAll(session: EngineSession, known: Set<string>): Promise<boolean> {
      const { chat } = session;
      const read = async <T>(
        list: string,
        ask: () => Promise<{ data: T }>,
        show: (data: T) => void,
      ) => {
        if (known.has(list)) return;
        const { data } = await ask();
        // Another account may have signed in while the answer was on its way. Its stores must not
        // get this data, and the list stays out of the known ones.
        if (context.session() !== session) return;
        show(data);
        known.add(list);
      };
      const reads = [
        read(
          'conversations',
          () => chat.getConversationList(),
          (data) => conversations.replaceAll(data.conversationList),
        ),
        read(
          'profile',
          () => chat.getMyProfile(),
          (data) => store.set(StoreName.USER, 'userProfile', data),
        ),
        read('friends', () => chat.getFriendList(), showFriends),
        read(
          'blacklist',
          () => chat.getBlacklist(),
          (data) => store.set(StoreName.FRIEND, 'blacklist', data),
        ),
        read('applications', () => chat.getFriendApplicationList(), showApplications),
      ];
      // Nothing is asked for again while it is still on its way.
      await Promise.allSettled(reads);
      // The wait above swallows failures, and this passes one on. If only the friends are refused,
      // the other four lists are shown and known by now, and the next call asks for the friends
      // alone.
      await Promise.all(reads);
      return known.size === reads.length;
    },
  };
}
