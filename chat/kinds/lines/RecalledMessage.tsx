import { useTexts } from '@/foundation/i18n/texts';
import type { MessageModel } from '@/platform/im/models';
import { ChatLine } from './ChatLine';

/** Stands for a message that was taken back. */
export function RecalledMessage({ message }: { message: MessageModel }) {
  const t = useTexts();
  const revoker = message.revoker?.trim();
  if (revoker && revoker !== message.from.trim()) {
    return <ChatLine>{t('chat.revokedByAdmin')}</ChatLine>;
  }
  const who = message.flow === 'out' ? t('Chat.YOU') : message.nick || message.from;
  return <ChatLine>{who + t('Chat.REVOKED_MESSAGE')}</ChatLine>;
}
