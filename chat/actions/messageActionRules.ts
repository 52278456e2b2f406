import { isGroupOwnerOrAdmin } from '@/chat/core/groupRoles';
import { actionsOf } from '@/chat/kinds/kindTable';
import type { MessageAction } from '@/chat/kinds/messageKind';
import type { TextKey } from '@/foundation/i18n/texts';
import type { IconName } from '@/foundation/ui/Icon';
import type { GroupRole } from '@/platform/im/constants';
import type { ChatMessage } from '@/platform/im/models/messageModels';

/** How long the sender can recall a message. */
const RECALL_WITHIN_SECONDS = 300;
/** The service dates messages: on a phone whose clock is slow, new ones lie this far ahead at most. */
const SLOWEST_CLOCK_SECONDS = 3600;

/** The facts that decide which actions a message offers. */
export interface ActionSituation {
  /** Seconds. */
  now: number;
  isGroup: boolean;
  /** The user's own role in the group. */
  role?: GroupRole;
}

function canRecall(message: ChatMessage, { now, isGroup, role }: ActionSituation): boolean {
  const age = Math.floor(now) - message.time;
  const isRecent = age < RECALL_WITHIN_SECONDS && age > -SLOWEST_CLOCK_SECONDS;
  return (message.flow === 'out' && isRecent) || (isGroup && isGroupOwnerOrAdmin(role));
}

interface ActionRule {
  label: TextKey;
  icon: IconName;
  isOffered?(message: ChatMessage, situation: ActionSituation): boolean;
}

/** In the order in which they are shown. */
export const messageActionRules = {
  copy: { label: 'Chat.MESSAGE_COPY', icon: 'copy-outline' },
  forward: { label: 'Chat.MESSAGE_FORWARD', icon: 'arrow-redo-outline' },
  quote: { label: 'Chat.MESSAGE_QUOTE', icon: 'chatbox-ellipses-outline' },
  multiSelect: {
    label: 'messageActions.select',
    icon: 'checkmark-circle-outline',
    isOffered: ({ status }) => status === 'success',
  },
  audioToText: { label: 'messageActions.toText', icon: 'document-text-outline' },
  audioEarpiece: { label: 'messageActions.earpiece', icon: 'ear-outline' },
  recall: { label: 'Chat.MESSAGE_REVOKE', icon: 'arrow-undo-outline', isOffered: canRecall },
  delete: { label: 'Chat.MESSAGE_DELETE', icon: 'trash-outline' },
} as const satisfies Record<MessageAction, ActionRule>;

const inOrder = Object.entries(messageActionRules) as [MessageAction, ActionRule][];

/** What can't be forwarded alone, such as a red packet, still goes on in a history. */
export const canForward = (messages: readonly ChatMessage[]): boolean =>
  messages.length > 1 || messages.some((message) => actionsOf(message).includes('forward'));

export function actionsOffered(message: ChatMessage, situation: ActionSituation): MessageAction[] {
  const possible = actionsOf(message);
  return inOrder
    .filter(([action]) => possible.includes(action))
    .filter(([, { isOffered }]) => isOffered?.(message, situation) ?? true)
    .map(([action]) => action);
}
