import { FileElement } from '@/chat/files/FileElement';
import { handleChatFileMessagePress } from '@/chat/files/fileTransfers';
import type { TYPES } from '@/platform/im/constants';
import { usualActions, type MessageKind } from '@/chat/kinds/messageKind';

export const fileKind: MessageKind<typeof TYPES.MSG_FILE> = {
  placement: 'bare',
  Element: FileElement,
  preview: (_message, t) => t('preview.file'),
  actions: usualActions,
  press: (message) => void handleChatFileMessagePress(message),
};
