import type { GroupEnding } from '@/platform/im/models/conversations';

/** What stands in the list, and below the last message, of a group that is over. */
export const GROUP_ENDINGS = {
  dissolved: 'chat.groupDissolved',
  removed: 'messageList.removed',
} as const satisfies Record<GroupEnding, unknown>;
