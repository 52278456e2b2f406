import { wordsOfMessage } from '@/chat/kinds/kindTable';
import { t } from '@/foundation/i18n/texts';
import { alertFailure, attempt } from '@/foundation/ui/attempt';
import { writeClipboard } from '@/platform/device/clipboard';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import { voiceTranscriptions } from './voiceToText';

/** Copies a message's text, or a voice message's transcription once there is one; else the name of its kind. */
export async function copyMessage(message: ChatMessage): Promise<void> {
  const spoken = voiceTranscriptions.get().get(message.ID)?.text;
  const text = spoken || wordsOfMessage(message, t) || t('Chat.MESSAGE');
  await attempt(() => writeClipboard(text), alertFailure('aiAssistant.copyFailed'));
}
