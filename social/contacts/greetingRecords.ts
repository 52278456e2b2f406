import { asFilledText } from '@/foundation/api/records';
import { accountRecord, anyText, jsonRecord } from '@/foundation/storage/storedRecord';

/** "intro" comes from whoever asked, "accepted" from whoever agreed. */
export type FriendshipGreetingKind = 'intro' | 'accepted';

/** What was said with each request that waits for its answer, by the other's id. */
const wordingsOf = accountRecord(
  'vorna_friend_pending_wording_map',
  jsonRecord((stored) =>
    Object.fromEntries(
      Object.entries(stored).flatMap(([peer, wording]) => {
        const text = asFilledText(wording)?.trim();
        return peer.trim() && text ? [[peer.trim(), text]] : [];
      }),
    ),
  ),
);
const wordings = (owner: string) => wordingsOf(encodeURIComponent(owner));

const sentRecord = accountRecord('vorna_friend_greeting_sent', anyText);
const sent = (owner: string, peer: string, kind: FriendshipGreetingKind) =>
  sentRecord(`${encodeURIComponent(owner)}:${encodeURIComponent(peer)}:${kind}`);

export const isGreetingSent = async (owner: string, peer: string, kind: FriendshipGreetingKind) =>
  (await sent(owner, peer, kind).read()) === '1';

export async function markGreetingSent(owner: string, peer: string, kind: FriendshipGreetingKind) {
  await sent(owner, peer, kind)
    .write('1')
    .catch((error: unknown) => console.warn('[friendshipChatGreeting] not noted', error));
}

export const forgetGreeting = (owner: string, peer: string, kind: FriendshipGreetingKind) =>
  sent(owner, peer, kind)
    .remove()
    .catch((error: unknown) => console.warn('[friendshipChatGreeting] not forgotten', error));

const withoutPeer = (map: Record<string, string>, peer: string) => {
  const { [peer]: _taken, ...others } = map;
  return Object.keys(others).length > 0 ? others : undefined;
};

export const rememberOutgoingFriendWording = (owner: string, peer: string, wording: string) =>
  wordings(owner).update((map = {}) => ({ ...map, [peer]: wording.trim() }));

export const peekOutgoingFriendWording = async (owner: string, peer: string): Promise<string> =>
  (await wordings(owner).read())?.[peer] ?? '';

export const takeOutgoingFriendWording = (owner: string, peer: string): Promise<void> =>
  wordings(owner).update((map = {}) => withoutPeer(map, peer));

/** Everybody whose answer is still waited for. */
export const peersAskedBy = async (owner: string): Promise<string[]> =>
  Object.keys((await wordings(owner).read()) ?? {});
