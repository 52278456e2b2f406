import { openConversation } from '@/chat/list/conversationActions';
import { withIMChange } from '@/foundation/chat/chatClient';
import { joinGroup as recordMembership } from '@/foundation/api/groups';
import { whileOnPage } from '@/foundation/navigation/whileOnPage';
import { t } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { alertFailure, attempt } from '@/foundation/ui/attempt';
import { showToast } from '@/foundation/ui/toasts/toasts';
import type { IMChat } from '@/platform/im/client/chat.types';
import { ChatError } from '@/platform/im/client/chatError';
import { TYPES, type JoinStatus } from '@/platform/im/constants';

const DONE = {
  [TYPES.JOIN_STATUS_SUCCESS]: 'searchJoinGroup.joined',
  [TYPES.JOIN_STATUS_ALREADY_IN_GROUP]: 'searchJoinGroup.alreadyInGroup',
  [TYPES.JOIN_STATUS_WAIT_APPROVAL]: 'searchJoinGroup.applySentWaitApproval',
} as const satisfies Record<JoinStatus, string>;

/** The search result can be older than the group's settings. */
async function isJoinDisabled(chat: IMChat, groupID: string): Promise<boolean> {
  const { data } = await chat.getGroupProfile({ groupID });
  return data.group.joinOption === TYPES.JOIN_OPTIONS_DISABLE_APPLY;
}

async function joinViaImSdk(chat: IMChat, groupID: string): Promise<JoinStatus | 'Closed'> {
  try {
    return (await chat.joinGroup({ groupID })).data.status;
  } catch (error) {
    if (error instanceof ChatError && (await isJoinDisabled(chat, groupID))) return 'Closed';
    throw error;
  }
}

export type JoinOutcome = 'joined' | 'waiting' | 'closed' | 'failed';

/**
 * Joins a group or sends a request, shows the outcome, and opens the chat of a joined group if the user is still on the
 * page.
 */
export async function joinGroup(groupID: string, onJoined?: () => void): Promise<JoinOutcome> {
  const isThere = whileOnPage();
  const status = await attempt(
    () => withIMChange((chat) => joinViaImSdk(chat, groupID)),
    alertFailure('searchJoinGroup.joinFailed'),
  );
  if (!status) return 'failed';
  if (status === 'Closed') {
    showThemedAlert({ message: t('searchJoinGroup.groupDisableJoin') });
    return 'closed';
  }
  showToast({ type: 'success', text1: t(DONE[status]) });
  if (status === TYPES.JOIN_STATUS_WAIT_APPROVAL) return 'waiting';
  recordMembership(groupID).catch((error: unknown) =>
    console.warn('[group] the core API does not know that I am in', error),
  );
  if (!isThere()) return 'joined';
  onJoined?.();
  openConversation(TYPES.CONV_GROUP + groupID);
  return 'joined';
}
