import { previewOf } from '@/chat/kinds/kindTable';
import { t } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { writeClipboard } from '@/platform/device/clipboard';
import type { MessageModel } from '@/platform/im/models';

/** Copies a text as it is read in the chat; of anything else its kind. */
export async function copyMessage(message: MessageModel): Promise<void> {
  const text = previewOf(message, t) || t('Chat.MESSAGE');
  await writeClipboard(text).catch(() => showThemedAlert({ message: t('aiAssistant.copyFailed') }));
}
