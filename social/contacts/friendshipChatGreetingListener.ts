import { withIMAction } from '@/foundation/chat/chatClient';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { whileSignedIn } from '@/foundation/session/perAccount';
import { StoreName, TYPES } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { ChatConversation } from '@/platform/im/models/conversations';
import { sendFriendIntroGreeting } from './friendshipChatGreeting';
import { peersWithPendingWording } from './greetingRecords';

const DEBOUNCE_MS = 200;

/**
 * Whether they have answered with a message that is still unread: a greeting would hide it, and mark the chat as
 * read.
 */
async function hasUnreadAnswer(peer: string): Promise<boolean> {
  const conversationID = TYPES.CONV_C2C + peer;
  const listed = TUIStore.getData(StoreName.CONV, 'conversationList').find(
    (one) => one.conversationID === conversationID,
  );
  if (listed) return listed.unreadCount > 0;
  const { data } = await withIMAction({
    actionName: 'find-conversation',
    run: (chat) => chat.getConversationProfile(conversationID),
  });
  return data.conversation.unreadCount > 0;
}

/** Sends the greetings of accepted requests. Returns the people whose message has to be read first. */
async function flushAllPendingIntros(isHere: () => boolean): Promise<string[]> {
  const { im, user } = currentAuthRef.current ?? {};
  const unread: string[] = [];
  if (!im || !isHere()) return unread;
  const friends = TUIStore.getData(StoreName.FRIEND, 'friendList');
  const isFriend = new Set(friends.map(({ userID }) => userID));
  const peers = (await peersWithPendingWording(im.userId)).filter((peer) => isFriend.has(peer));
  for (const peerUserId of peers) {
    if (!isHere()) break;
    if (await hasUnreadAnswer(peerUserId)) {
      unread.push(peerUserId);
      continue;
    }
    const fallbackDisplayName = user?.name ?? '';
    await sendFriendIntroGreeting({ ownerUserId: im.userId, peerUserId, fallbackDisplayName });
  }
  return unread;
}

/** Greets everybody who has accepted one of the user's requests, also while the app was closed. */
export function installFriendshipChatGreetingListener(): () => void {
  const isHere = whileSignedIn();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let unread: readonly string[] = [];
  const run = async () => {
    try {
      unread = await flushAllPendingIntros(isHere);
    } catch (error) {
      console.warn('[friends] not greeted', error);
    }
  };
  const greetSoon = () => {
    clearTimeout(timer);
    timer = setTimeout(() => void run(), DEBOUNCE_MS);
  };
  greetSoon();
  const ends = [
    TUIStore.watch(StoreName.FRIEND, { friendList: greetSoon }),
    TUIStore.watch(StoreName.CONV, {
      conversationList(list) {
        const isRead = ({ conversationID, unreadCount }: ChatConversation) =>
          unreadCount === 0 && unread.some((peer) => conversationID === TYPES.CONV_C2C + peer);
        if (unread.length > 0 && list.some(isRead)) greetSoon();
      },
    }),
  ];
  return () => {
    clearTimeout(timer);
    ends.forEach((end) => end());
  };
}
