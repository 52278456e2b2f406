import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { whileHere } from '@/foundation/session/perAccount';
import { StoreName } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import { sendFriendIntroGreeting } from './friendGreetings';
import { peersAskedBy } from './greetingRecords';

const SETTLES_MS = 200;

async function greet(isHere: () => boolean): Promise<void> {
  const { im, user } = currentAuthRef.current ?? {};
  if (!im || !isHere()) return;
  const friends = TUIStore.getData(StoreName.FRIEND, 'friendList');
  const isFriend = new Set(friends.map(({ userID }) => userID));
  const peers = (await peersAskedBy(im.userId)).filter((peer) => isFriend.has(peer));
  for (const peerUserId of peers) {
    if (!isHere()) return;
    const fallbackDisplayName = user?.name ?? '';
    await sendFriendIntroGreeting({ ownerUserId: im.userId, peerUserId, fallbackDisplayName });
  }
}

/** Whoever agreed to be my friend, also while I was away, gets the words of my request. */
export function greetNewFriends(): () => void {
  const isHere = whileHere();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const greetSoon = () => {
    clearTimeout(timer);
    timer = setTimeout(
      () =>
        void greet(isHere).catch((error: unknown) => console.warn('[friends] not greeted', error)),
      SETTLES_MS,
    );
  };
  greetSoon();
  const stopWatching = TUIStore.watch(StoreName.FRIEND, { friendList: greetSoon });
  return () => {
    clearTimeout(timer);
    stopWatching();
  };
}
