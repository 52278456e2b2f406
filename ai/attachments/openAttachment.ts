import { openChatFile } from '@/chat/files/openChatFile';
import { showPictures } from '@/chat/media/mediaPreview';
import { downloadAndCacheChatMedia } from '@/chat/media/mediaStore';
import { isServiceFile, type AiChatAttachment } from '@/foundation/api/assistant';
import { t } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { isAiChatImage } from './documentHint';

/**
 * Shows a file of a question, a picture among those that came with it. The copies lie with those of all
 * chats, and go with them when their account leaves.
 */
export async function openAiChatAttachment(
  file: AiChatAttachment,
  all: readonly AiChatAttachment[],
): Promise<void> {
  if (isAiChatImage(file)) {
    const pictures = all.filter((one) => isAiChatImage(one) && isServiceFile(one.url));
    const shown = pictures.map(({ url }) => ({
      messageId: url,
      url,
      width: 0,
      height: 0,
      type: 'image' as const,
    }));
    return showPictures(shown, Math.max(0, pictures.indexOf(file)));
  }
  const copy = isServiceFile(file.url)
    ? await downloadAndCacheChatMedia({ sourceUri: file.url, kind: 'file', fileName: file.name })
    : null;
  if (copy) await openChatFile(file.name, copy);
  else showToast({ type: 'error', text1: t('aiAssistant.attachmentOpenFailed') });
}
