import { ApiError } from '@/foundation/api/apiError';
import { addImFriend, type FriendRequestOutcome } from '@/foundation/api/groups';
import { errorDetail } from '@/foundation/errors/errorText';
import { singleFlight } from '@/foundation/flow/singleFlight';
import { createStore } from '@/foundation/flow/store';
import { TimeoutError, withTimeout } from '@/foundation/flow/withTimeout';
import { t } from '@/foundation/i18n/texts';
import {
  DEFAULT_VORNA_PRIVACY,
  peerAllowsFriendRequest,
  type AddFriendEntry,
} from '@/foundation/people/privacy';
import { shownUserProfile } from '@/foundation/people/profileLayer';
import { queryClient } from '@/foundation/query/queryClient';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { myId } from '@/foundation/session/perAccount';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { ChatError } from '@/platform/im/client/chatError';
import { buildFriendIntroWording, prepareFriendRequest } from '@/social/contacts/friendGreetings';
import { takeOutgoingFriendWording } from '@/social/contacts/greetingRecords';
import { openChatWith } from './contactActions';
import { chatProfileQuery, type Person } from './person';

const LONGEST_MS = 8000;

type Outcome = FriendRequestOutcome | 'unknownAccount' | 'timeout' | 'failed';

const BY_CODE: Partial<Record<number, Outcome>> = {
  30003: 'unknownAccount',
  30014: 'refused',
  30515: 'alreadyFriends',
  30539: 'requested',
};

/** A refusal may come as an answer or as an error; its code says which one it is. */
function outcomeOfError(error: unknown): Outcome {
  if (error instanceof TimeoutError) return 'timeout';
  const isRefusal = error instanceof ApiError || error instanceof ChatError;
  return (isRefusal && BY_CODE[error.code]) || 'failed';
}

/** Who is being asked at this moment. */
export const personAsked = createStore<string | undefined>(undefined);

async function ask(userID: string): Promise<{ outcome: Outcome; error?: unknown }> {
  const me = currentAuthRef.current;
  if (!me) return { outcome: 'failed' };
  const addWording = buildFriendIntroWording(me.user.name ?? '');
  const request = { friendUserId: userID, source: 'AddSource_Type_RN', remark: '', addWording };
  try {
    await prepareFriendRequest(me.im.userId, userID, addWording);
    return { outcome: await withTimeout(addImFriend(request), LONGEST_MS) };
  } catch (error) {
    console.warn('[addFriend] failed', error);
    return { outcome: outcomeOfError(error), error };
  }
}

const REFUSALS = {
  refused: 'userProfile.addFriendBlockedByPeer',
  unknownAccount: 'userProfile.invalidQrOrImUser',
  timeout: 'userProfile.addFriendTimeout',
} as const;

/** The code helps whoever is asked for help; the words say more where they are meant for people. */
function failureText(error: unknown): string {
  const isCoded = error instanceof ApiError && error.reason === 'refused';
  const code = isCoded ? ` (code: ${error.code})` : '';
  return [t('userProfile.addFriendFailed') + code, errorDetail(error)].filter(Boolean).join('\n');
}

/** Whether they take requests by now: people open and close their door while their card is looked at. */
async function isOpenTo(person: Person, entry: AddFriendEntry): Promise<boolean> {
  const read = { ...chatProfileQuery(person.userID), staleTime: 0 };
  const { privacy, allowType } = (await queryClient.fetchQuery(read).catch(() => null)) ?? person;
  return peerAllowsFriendRequest(privacy ?? DEFAULT_VORNA_PRIVACY, allowType, entry);
}

/** The words of a request greet the other one as soon as they agree, whenever that is. */
const WILL_GREET: readonly Outcome[] = ['friends', 'requested', 'timeout'];

export const sendFriendRequest = singleFlight(
  async (person: Person, entry: AddFriendEntry): Promise<void> => {
    const { userID } = person;
    if (!userID) return showThemedAlert({ message: t('userProfile.accountNotFound') });
    const shown = shownUserProfile();
    personAsked.set(userID);
    if (!(await isOpenTo(person, entry))) {
      personAsked.set(undefined);
      return showThemedAlert({ message: t('userProfile.addFriendBlockedByPeer') });
    }
    const { outcome, error } = await ask(userID);
    personAsked.set(undefined);
    const owner = myId();
    if (owner && !WILL_GREET.includes(outcome)) await takeOutgoingFriendWording(owner, userID);
    if (outcome === 'requested') return;
    if (outcome === 'friends' || outcome === 'alreadyFriends') {
      showToast({ type: 'success', text1: t('userProfile.nowFriends') });
      // Whoever has moved on meanwhile is not pulled into the chat.
      if (shown && shownUserProfile() === shown) openChatWith(userID);
      return;
    }
    showThemedAlert({ message: outcome === 'failed' ? failureText(error) : t(REFUSALS[outcome]) });
  },
);
