import { isServiceFile } from '@/foundation/api/assistant/files';
import type { ChatHistoryMessage } from '@/foundation/api/assistant/history';
import {
  decodeAiChatAttachmentName,
  guessAiChatContentType,
} from '@/ai/attachments/attachmentRules';
import { stripDocumentAnalysisHint } from '@/ai/attachments/documentAnalysisHint';
import type { AiAssistantMessage } from '@/ai/session/aiAssistantSession';

/** Converts a stored chat. Addresses of local files are dropped, since the service can't have any. */
export function mapHistoryMessages(stored: readonly ChatHistoryMessage[]): AiAssistantMessage[] {
  return stored.map(({ id, role, content: text, references, experimental_attachments: files }) => {
    const isMine = role === 'user';
    const content = isMine ? stripDocumentAnalysisHint(text) : text;
    const attachments = (isMine ? files : [])
      .map((file) => {
        const name = decodeAiChatAttachmentName(file.name);
        const contentType = file.contentType.trim() || guessAiChatContentType(name);
        return { url: file.url.trim(), name, contentType };
      })
      .filter(({ url }) => isServiceFile(url));
    return {
      id: id || `${role}-${content.slice(0, 12)}`,
      role,
      content,
      ...(attachments.length > 0 && { attachments }),
      ...(references.length > 0 && { references }),
    };
  });
}
