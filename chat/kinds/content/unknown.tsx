import { BubbleText } from '@/chat/kinds/bubble/BubbleText';
import type { ElementProps, MessageKind } from '@/chat/kinds/messageKind';
import { useTexts } from '@/foundation/i18n/texts';
import type { MessageType } from '@/platform/im/constants';

function UnknownElement({ message }: ElementProps) {
  const t = useTexts();
  return <BubbleText message={message}>{t('Chat.UNREADABLE_MESSAGE')}</BubbleText>;
}

/** For messages of newer apps, whose kind this one doesn't know yet. */
export const unknownKind = {
  placement: 'bubble',
  Element: UnknownElement,
  preview: (_message: unknown, t) => t('Chat.UNREADABLE_MESSAGE'),
  actions: () => ['recall', 'delete'],
} satisfies MessageKind<MessageType>;
