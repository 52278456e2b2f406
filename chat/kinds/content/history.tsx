import { MergerMessageBubble } from '@/chat/forward/MergerMessageBubble';
import { openMergerMessage } from '@/chat/forward/openMergerMessage';
import type { TYPES } from '@/platform/im/constants';
import { usualActions, type MessageKind } from '@/chat/kinds/messageKind';

export const historyKind: MessageKind<typeof TYPES.MSG_MERGER> = {
  placement: 'bare',
  Element: MergerMessageBubble,
  preview: (_message, t) => t('preview.history'),
  actions: usualActions,
  press: openMergerMessage,
};
