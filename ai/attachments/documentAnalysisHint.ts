import type { AiChatAttachment } from '@/foundation/api/assistant/files';
import type { AppLocale } from '@/foundation/i18n/language';

/** A hint for the service to read the files before it answers. It is never shown. */
const HINTS: Record<AppLocale, string> = {
  zh: '请先调用 document_analysis 工具读取附件正文，再基于正文回答。',
  en: 'First call the document_analysis tool to read the attachment body, then answer from that content.',
};

export const isAiChatImage = ({ contentType }: Pick<AiChatAttachment, 'contentType'>): boolean =>
  contentType.toLowerCase().startsWith('image/');

export const hasAiChatDocumentAttachment = (all: readonly AiChatAttachment[] = []): boolean =>
  all.some((one) => !isAiChatImage(one));

function withoutHint(content: string, hint: string): string {
  if (content === hint) return '';
  return content.endsWith(`\n\n${hint}`) ? content.slice(0, -hint.length - 2) : content;
}

export const stripDocumentAnalysisHint = (content: string): string =>
  withoutHint(withoutHint(content, HINTS.zh), HINTS.en);

export function withDocumentAnalysisHint(
  content: string,
  attachments: readonly AiChatAttachment[] | undefined,
  language: AppLocale,
): string {
  if (!hasAiChatDocumentAttachment(attachments)) return content;
  const question = stripDocumentAnalysisHint(content).trim();
  if (question.includes('document_analysis')) return question;
  return question ? `${question}\n\n${HINTS[language]}` : HINTS[language];
}
