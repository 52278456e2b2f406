import { getIMChat, withIMChange } from '@/foundation/chat/chatClient';
import { alertFailure, attempt, succeeds } from '@/foundation/ui/attempt';
import { delay } from '@/foundation/flow/withTimeout';
import { TYPES } from '@/platform/im/constants';
import type { FriendApplication } from '@/platform/im/models/people';
import {
  isFriendApplicationExpired,
  rememberAcceptedFriendApplication,
  removeFriendApplicationHistory,
} from './friendApplicationHistory';
import { resetFriendGreetingState, sendFriendAcceptedGreeting } from './friendshipChatGreeting';

const GREETING_RETRY_MS = 600;

export const isIncomingFriendApplication = ({ type }: FriendApplication): boolean =>
  type !== TYPES.SNS_APPLICATION_SENT_BY_ME;

async function greetAcceptedFriend(owner: string, peer: string) {
  await resetFriendGreetingState(owner, peer);
  if (await sendFriendAcceptedGreeting(owner, peer)) return;
  await delay(GREETING_RETRY_MS);
  // Sent with the same id: the first one may have arrived without an answer.
  await sendFriendAcceptedGreeting(owner, peer);
}

export async function handleFriendApplication(
  owner: string,
  application: FriendApplication,
): Promise<void> {
  const { userID } = application;
  if (isFriendApplicationExpired(application, Date.now())) return;
  const accept = async () => {
    try {
      // Recorded before it is accepted, since the service then deletes the request.
      await rememberAcceptedFriendApplication(owner, application);
      const type = TYPES.SNS_APPLICATION_AGREE_AND_ADD;
      await withIMChange((chat) => chat.acceptFriendApplication({ userID, type, remark: '' }));
    } catch (error) {
      await removeFriendApplicationHistory(owner, userID);
      throw error;
    }
  };
  if (!(await succeeds(accept, alertFailure('contacts.acceptFailed')))) return;
  // The friendship is made; the greeting is sent in the background.
  void greetAcceptedFriend(owner, userID);
}

export async function deleteFriendApplication(
  owner: string,
  { userID, type }: FriendApplication,
  isAccepted: boolean,
): Promise<void> {
  await attempt(async () => {
    if (!isAccepted) {
      await withIMChange((chat) => chat.deleteFriendApplication({ userID, type }));
    }
    await removeFriendApplicationHistory(owner, userID);
  }, alertFailure('contacts.deleteApplicationFailed'));
}

/** Marks all requests as read, once the list is on screen. */
export function markFriendApplicationsRead(): void {
  getIMChat()
    ?.setFriendApplicationRead()
    .catch((error: unknown) => console.warn('[contacts] requests stay unread', error));
}
