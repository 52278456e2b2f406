/*
 * Pairs a user message with the assistant message right after it, for a list of turns to share. A
 * pair is left out while its answer streams, has an error or is blank, or when the question has
 * neither text nor a shareable attachment.
 */
import { isServiceFile, type AiChatAttachment } from '@/foundation/api/assistant/files';
import { stripDocumentAnalysisHint } from '@/ai/attachments/documentAnalysisHint';
import type { AiAssistantMessage } from '@/ai/session/aiAssistantSession';

/** A question with its answer, as it can be shown to others. */
export interface AiShareTurn {
  key: string;
  q: string;
  a: string;
  attachments?: readonly AiChatAttachment[];
}

const isShareable = ({ url, contentType }: AiChatAttachment) =>
  isServiceFile(url) && contentType !== '';

/** All questions with a complete answer. */
export function buildAiShareTurnOptions(messages: readonly AiAssistantMessage[]): AiShareTurn[] {
  // Dropping the first message shifts the index: `before` points at the message ahead of `answer`.
  // In [u1, a1, u2], a1 meets u1, then u2 meets a1 and fails the role check.
  return messages.slice(1).flatMap((answer, before) => {
    const question = messages[before];
    if (question?.role !== 'user' || answer.role !== 'assistant') return [];
    const q = stripDocumentAnalysisHint(question.content).trim();
    const a = answer.content.trim();
    const attachments = (question.attachments ?? []).filter(isShareable);
    const isAsked = q !== '' || attachments.length > 0;
    if (!isAsked || a === '' || answer.isStreaming || answer.error) return [];
    const key = `${question.id}:${answer.id}`;
    return [{ key, q, a, ...(attachments.length > 0 && { attachments }) }];
  });
}
