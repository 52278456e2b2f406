import { getIMChat, listenToChat } from '@/foundation/chat/chatClient';
import { checkC2CSendFriendship } from '@/chat/sending/sendChecks';
import { allowOwnGreeting } from '@/chat/sending/sendGuard';
import { isRecord } from '@/foundation/api/records';
import { delay } from '@/foundation/flow/withTimeout';
import { phraseText, t } from '@/foundation/i18n/texts';
import type { AppLocale } from '@/foundation/i18n/language';
import { EVENT, TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';
import { peerOf } from '@/platform/im/conversationIds';
import {
  clearGreetingSent,
  greetingMessageID,
  isGreetingSent,
  markGreetingSent,
  peekOutgoingFriendWording,
  storePendingWording,
  takeOutgoingFriendWording,
  type FriendshipGreetingKind,
} from './greetingRecords';

const FRIENDSHIP_CHECKS = 10;
const FRIENDSHIP_CHECK_INTERVAL_MS = 350;
const PEER_INTRO_TIMEOUT_MS = 2000;

/** A greeting under way or done, by pair and kind: two callers never send the same one. */
const claims = new Set<string>();
const claimOf = (owner: string, peer: string, kind: FriendshipGreetingKind) =>
  `${owner}:${peer}:${kind}`;

const normalizeId = (id: string) => peerOf(id.trim());

const INTRODUCES_ITSELF = /^(?:我是|i['\s]?m\s)/i;

export function buildFriendIntroWording(name: string, locale?: AppLocale): string {
  const own = name.trim();
  if (!own) return phraseText('friendGreeting.introNameless', locale);
  if (INTRODUCES_ITSELF.test(own)) return own;
  return phraseText((translate) => translate('friendGreeting.intro', { name: own }), locale);
}

async function waitUntilMutualFriend(peer: string): Promise<boolean> {
  for (let look = 1; look <= FRIENDSHIP_CHECKS; look += 1) {
    if ((await checkC2CSendFriendship(getIMChat(), peer)) === 'friend') return true;
    if (look < FRIENDSHIP_CHECKS) await delay(FRIENDSHIP_CHECK_INTERVAL_MS);
  }
  return false;
}

interface Pair {
  owner: string;
  peer: string;
}

async function sendGreeting({ owner, peer }: Pair, text: string, kind: FriendshipGreetingKind) {
  const chat = getIMChat();
  // Another account may have signed in meanwhile, which must not send this greeting.
  if (chat?.getMyUserID() !== owner) throw new Error('IM_NOT_READY');
  const message = chat.createTextMessage({
    ID: await greetingMessageID(owner, peer, kind),
    to: peer,
    conversationType: TYPES.CONV_C2C,
    payload: { text },
    cloudCustomData: JSON.stringify({ vornaFriendshipGreeting: kind }),
  });
  allowOwnGreeting(message.ID);
  await chat.sendMessage(message);
}

/** Runs one greeting of a pair, unless it is under way or done; a failed one may be tried again. */
async function greetOnce(
  pair: Pair,
  kind: FriendshipGreetingKind,
  greet: () => Promise<boolean>,
): Promise<boolean> {
  const { owner, peer } = pair;
  const claim = claimOf(owner, peer, kind);
  if (!owner || !peer || claims.has(claim)) return false;
  claims.add(claim);
  let isSent = false;
  try {
    isSent = !(await isGreetingSent(owner, peer, kind)) && (await greet());
  } catch (error) {
    console.warn('[friendshipChatGreeting] not sent', kind, error);
  }
  if (isSent) await markGreetingSent(owner, peer, kind);
  else claims.delete(claim);
  return isSent;
}

/** Stores the text of a friend request before it is sent: it becomes the greeting once the other person accepts. */
export async function rememberOutgoingFriendWording(owner: string, peer: string, wording: string) {
  const [mine, theirs] = [normalizeId(owner), normalizeId(peer)];
  claims.delete(claimOf(mine, theirs, 'intro'));
  await clearGreetingSent(mine, theirs, 'intro');
  await storePendingWording(mine, theirs, wording);
}

interface IntroGreeting {
  ownerUserId: string;
  peerUserId: string;
  fallbackDisplayName: string;
}

/** Sends the text of a friend request as a greeting, once both are friends. True when sent now. */
export function sendFriendIntroGreeting(greeting: IntroGreeting): Promise<boolean> {
  const [owner, peer] = [greeting.ownerUserId, greeting.peerUserId].map(normalizeId) as [
    string,
    string,
  ];
  return greetOnce({ owner, peer }, 'intro', async () => {
    const wording = await peekOutgoingFriendWording(owner, peer);
    if (!(await waitUntilMutualFriend(peer))) return false;
    const text = wording || buildFriendIntroWording(greeting.fallbackDisplayName);
    await sendGreeting({ owner, peer }, text, 'intro');
    await takeOutgoingFriendWording(owner, peer);
    return true;
  });
}

/** Greets a person whose request the user has accepted, after their own greeting has come. True when sent now. */
export function sendFriendAcceptedGreeting(
  ownerUserId: string,
  peerUserId: string,
): Promise<boolean> {
  const [owner, peer] = [normalizeId(ownerUserId), normalizeId(peerUserId)];
  return greetOnce({ owner, peer }, 'accepted', async () => {
    // Waits for their greeting from here on: it may come while the friendship is still being checked.
    const theirs = waitForPeerIntroGreeting(peer);
    if (!(await waitUntilMutualFriend(peer))) return false;
    await theirs;
    await sendGreeting({ owner, peer }, t('friendGreeting.accepted'), 'accepted');
    return true;
  });
}

function isIncomingIntroGreeting(peer: string, message: IMMessage): boolean {
  if (message.from !== peer || !message.cloudCustomData) return false;
  try {
    const data: unknown = JSON.parse(message.cloudCustomData);
    return isRecord(data) && data.vornaFriendshipGreeting === 'intro';
  } catch {
    return false;
  }
}

function waitForPeerIntroGreeting(peer: string): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(() => end(), PEER_INTRO_TIMEOUT_MS);
    const stopHearing = listenToChat({
      [EVENT.MESSAGE_RECEIVED]({ data }) {
        if (data.some((message) => isIncomingIntroGreeting(peer, message))) end();
      },
    });
    const end = () => {
      clearTimeout(timer);
      stopHearing();
      resolve();
    };
  });
}

/** Forgets the greetings that were sent, so that a new friendship with the same person greets again. */
export async function resetFriendGreetingState(owner: string, peer: string): Promise<void> {
  const [mine, theirs] = [normalizeId(owner), normalizeId(peer)];
  for (const kind of ['intro', 'accepted'] as const) {
    claims.delete(claimOf(mine, theirs, kind));
    await clearGreetingSent(mine, theirs, kind);
  }
}
