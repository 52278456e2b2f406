import { chatSendGuardNotice } from '@/chat/sending/sendGuardNotice';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { useStore } from '@/foundation/flow/store';
import { StoreName } from '@/platform/im/constants';
import type { GroupEnding } from '@/platform/im/models/conversations';

/** The text for a group that has ended, in the conversation list and in the chat. */
export const GROUP_ENDINGS = {
  dissolved: 'chat.groupDissolved',
  removed: 'messageList.removed',
} as const satisfies Record<GroupEnding, unknown>;

/** How the open group has ended for the user: as the service tells, or as the last attempt to write has shown. */
export function useGroupEnding(conversationID: string | undefined): GroupEnding | undefined {
  const open = useEngineData(StoreName.CONV, 'currentConversation');
  const isDissolved = useStore(
    chatSendGuardNotice,
    (notice) => notice?.reason === 'group-dissolved' && notice.conversationID === conversationID,
  );
  if (!conversationID) return undefined;
  const told = open?.conversationID === conversationID ? open.ending : undefined;
  return told ?? (isDissolved ? 'dissolved' : undefined);
}
