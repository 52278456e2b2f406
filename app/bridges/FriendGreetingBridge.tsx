/*
 * Compares the current friend list with the people this user has asked, and sends the greeting to
 * those found in both. It runs again when the list, the user or the name changes.
 */
import { useEffect } from 'react';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { useAuth } from '@/foundation/session/AuthProvider';
import { StoreName } from '@/platform/im/constants';
import { sendFriendIntroGreeting } from '@/social/contacts/friendGreetings';
import { peersAskedBy } from '@/social/contacts/greetingRecords';

const SETTLES_MS = 200;

/** Whoever agreed to be my friend, also while I was away, gets the words of my request. */
export function FriendGreetingBridge() {
  const { auth } = useAuth();
  const friends = useEngineData(StoreName.FRIEND, 'friendList');
  const owner = auth?.im.userId;
  const name = auth?.user.name ?? '';
  useEffect(() => {
    if (!owner) return;
    const greet = async () => {
      const isFriend = new Set(friends.map(({ userID }) => userID));
      // With b and c asked and a and b as friends, only b is greeted; c stays out until a later
      // list has them.
      const peers = (await peersAskedBy(owner)).filter((peer) => isFriend.has(peer));
      for (const peerUserId of peers) {
        await sendFriendIntroGreeting({
          ownerUserId: owner,
          peerUserId,
          fallbackDisplayName: name,
        });
      }
    };
    // A change within 200 ms cancels the waiting run, so a burst of list updates leads to one
    // pass.
    const timer = setTimeout(() => void greet(), SETTLES_MS);
    return () => clearTimeout(timer);
  }, [owner, name, friends]);
  return null;
}
