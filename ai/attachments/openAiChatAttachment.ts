import { downloadWithOverlay } from '@/chat/files/chatFileDownload';
import { openDownloadedChatFile } from '@/chat/files/openChatFile';
import { showPictures } from '@/chat/media/mediaPreview';
import { apiError } from '@/foundation/api/apiError';
import { isServiceFile, type AiChatAttachment } from '@/foundation/api/assistant/files';
import { isAiChatImage } from './documentAnalysisHint';

/** Opens a picture of a question, with the others beside it. */
export function openAttachmentImages(
  file: AiChatAttachment,
  all: readonly AiChatAttachment[],
): void {
  const pictures = all.filter((one) => isAiChatImage(one) && isServiceFile(one.url));
  const shown = pictures.map(({ url }) => ({
    messageId: url,
    url,
    width: 0,
    height: 0,
    type: 'image' as const,
  }));
  showPictures(shown, Math.max(0, pictures.indexOf(file)));
}

/** Opens a downloaded copy. Copies are stored with the media of chats, and deleted with them at the sign-out. */
export async function openAiChatAttachment({ url, name }: AiChatAttachment): Promise<void> {
  const copy = isServiceFile(url)
    ? await downloadWithOverlay({ sourceUri: url, kind: 'file', fileName: name }, name)
    : null;
  if (!copy) throw apiError(-1, 'aiAssistant.attachmentOpenFailed');
  await openDownloadedChatFile(name, copy);
}
