import { navigationRef } from '@/foundation/navigation/navigationRef';
import {
  clearRuntimeConversationMute,
  isConversationMuted,
  setRuntimeConversationMute,
} from './conversationMute';
import { closeChatOverlayIfActive } from '@/chat/core/chatNavigation';
import { switchToConversation } from '@/chat/core/openingConversation';
import { readCurrentConversationID } from '@/chat/history/currentConversation';
import { whileRowWaits } from '@/foundation/chat/waitingRows';
import { withIMChange } from '@/foundation/chat/chatClient';
import { t } from '@/foundation/i18n/texts';
import { whileSignedIn } from '@/foundation/session/perAccount';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { isRowSwiped } from '@/foundation/ui/isRowSwiped';
import { attempt, succeeds, toastFailure } from '@/foundation/ui/attempt';
import { TYPES } from '@/platform/im/constants';
import { TUIConversationService } from '@/platform/im/engine';
import type { ChatConversation } from '@/platform/im/models/conversations';
import { forgetRetainedConversation } from './conversationRetention';
import { dismissConversationSwipeActions } from './swipeRows';

async function markConversationUnread(
  { conversationID }: Pick<ChatConversation, 'conversationID'>,
  enableMark = true,
): Promise<void> {
  await withIMChange((chat) =>
    chat.markConversation({
      conversationIDList: [conversationID],
      markType: TYPES.CONV_MARK_TYPE_UNREAD,
      enableMark,
    }),
  );
}

/** Shows the chat above the tabs, or in the chat that is there, without the pages above it. */
export function openConversation(conversationID: string): void {
  const id = conversationID.trim();
  if (!id || !navigationRef.isReady()) return;
  dismissConversationSwipeActions();
  const isHere = whileSignedIn();
  // Not by `attempt`, which would replace the toast of the action that leads here.
  switchToConversation(id).catch((error: unknown) => {
    console.warn('[chat] conversation not opened', error);
    if (!isHere()) return;
    toastFailure('chatList.openFailed')(error);
    if (!readCurrentConversationID()) closeChatOverlayIfActive();
  });
  navigationRef.navigate('ChatOverlay', { screen: 'Chat', pop: true }, { pop: true });
}

export function openListedConversation({ conversationID }: ChatConversation): void {
  if (!isRowSwiped.get()) openConversation(conversationID);
}

export const toggleConversationPin = (conversation: ChatConversation): Promise<void> =>
  whileRowWaits(conversation.conversationID, () =>
    attempt(() => conversation.pinConversation(), 'chatList.pinFailed'),
  );

export const mutingRow = (conversationID: string) => `mute ${conversationID}`;

export const toggleConversationMute = (conversation: ChatConversation): Promise<void> =>
  whileRowWaits(mutingRow(conversation.conversationID), () => toggleMute(conversation));

async function toggleMute(conversation: ChatConversation): Promise<void> {
  const { conversationID, type } = conversation;
  const isMuted = isConversationMuted(conversationID, [conversation]);
  const peer = conversationID.slice(type.length);
  // Shown at once; the service's own record takes over when it has confirmed.
  setRuntimeConversationMute(conversationID, !isMuted);
  const change = () =>
    TUIConversationService.muteConversation({
      messageRemindType: isMuted ? TYPES.MSG_REMIND_ACPT_AND_NOTE : TYPES.MSG_REMIND_ACPT_NOT_NOTE,
      ...(type === TYPES.CONV_GROUP ? { groupID: peer } : { userIDList: [peer] }),
    });
  if (!(await succeeds(change, 'chatList.muteFailed'))) {
    clearRuntimeConversationMute(conversationID);
  }
}

export function toggleConversationRead(
  conversation: ChatConversation,
  isUnread: boolean,
): Promise<void> {
  return whileRowWaits(conversation.conversationID, () => setRead(conversation, isUnread));
}

async function setRead(conversation: ChatConversation, isUnread: boolean): Promise<void> {
  const { conversationID, unreadCount, lastMessage } = conversation;
  await attempt(async () => {
    if (isUnread && unreadCount > 0) {
      const newest = lastMessage?.lastSequence;
      await withIMChange((chat) => chat.setMessageRead({ conversationID, newest }));
    }
    await markConversationUnread(conversation, !isUnread);
  }, 'chatList.readFailed');
}

/** Deleting a conversation deletes its messages for good, so the user has to confirm. */
export function confirmDeleteConversation(conversation: ChatConversation): void {
  showThemedAlert({
    title: t('chatList.deleteAsk', { name: conversation.getShowName() }),
    message: t('chatList.deleteMeans'),
    buttons: [
      { text: t('common.cancel'), style: 'cancel' },
      {
        text: t('chatList.delete'),
        style: 'destructive',
        onPress: () =>
          void whileRowWaits(conversation.conversationID, () => deleteConversation(conversation)),
      },
    ],
  });
}

async function deleteConversation(conversation: ChatConversation): Promise<void> {
  if (!(await succeeds(() => conversation.deleteConversation(), 'chatList.deleteFailed'))) return;
  forgetRetainedConversation(conversation.conversationID);
}
