import { HistoryBubble } from '@/chat/forward/HistoryBubble';
import { openHistory } from '@/chat/forward/openHistory';
import type { TYPES } from '@/platform/im/constants';
import { usualActions, type MessageKind } from '../messageKind';

export const historyKind: MessageKind<typeof TYPES.MSG_MERGER> = {
  placement: 'bare',
  Element: HistoryBubble,
  preview: (_message, t) => t('preview.history'),
  actions: usualActions,
  press: openHistory,
};
