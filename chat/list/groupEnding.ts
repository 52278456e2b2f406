import { wasRemoved } from '@/chat/notices/groupRemoval';
import { checkGroupStanding } from '@/chat/sending/sendChecks';
import { TYPES } from '@/platform/im/constants';
import type { IMChat } from '@/platform/im/service/chat.types';

export type GroupEnding = 'dissolved' | 'removed';

/**
 * What became of a group that the service lists no more: it is over, or its chat was deleted or left on another
 * device. Undefined while nobody can say.
 */
export async function groupEnding(
  chat: IMChat,
  conversationID: string,
): Promise<GroupEnding | 'deleted' | undefined> {
  const { state } = await checkGroupStanding(chat, conversationID.slice(TYPES.CONV_GROUP.length));
  if (state === 'dissolved') return 'dissolved';
  if (state === 'member') return 'deleted';
  if (state !== 'not-in-group') return undefined;
  const { lastMessage } = (await chat.getConversationProfile(conversationID)).data.conversation;
  return lastMessage && wasRemoved([lastMessage], chat.getMyUserID()) ? 'removed' : 'deleted';
}
