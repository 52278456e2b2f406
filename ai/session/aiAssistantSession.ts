import type { ChatApiReference } from '@/foundation/api/assistant/answers';
import type { AiChatAttachment } from '@/foundation/api/assistant/files';
import type { ChatApiMessage } from '@/foundation/api/assistant/questions';
import type { AppLocale } from '@/foundation/i18n/language';
import { randomBytes } from '@/platform/device/random';
import {
  stripDocumentAnalysisHint,
  withDocumentAnalysisHint,
} from '@/ai/attachments/documentAnalysisHint';

export interface AiAssistantMessage {
  id: string;
  role: 'user' | 'assistant';
  /** The question, or the part of the answer that has come so far. */
  content: string;
  attachments?: readonly AiChatAttachment[];
  /** The `requestId` of a change that no answer has followed yet: the service may still have what came after it. */
  editId?: string;
  isStreaming?: boolean;
  /** The latest thought and the tool at work, while there is no answer yet. */
  thought?: string;
  toolName?: string;
  references?: readonly ChatApiReference[];
  /** The reason why the answer ends here. */
  error?: string;
}

/** A chat with the assistant. Every change makes a new object; unchanged messages stay the same. */
export interface AiAssistantSession {
  /** The id of the chat, also at the service. */
  sessionId: string;
  messages: readonly AiAssistantMessage[];
}

/** A random id for chats, messages and edits, in the form of a UUID. */
export function createChatRequestId(): string {
  const bytes = randomBytes(16);
  bytes[6] = ((bytes[6] ?? 0) & 0x0f) | 0x40;
  bytes[8] = ((bytes[8] ?? 0) & 0x3f) | 0x80;
  const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');
}

export const newSession = (): AiAssistantSession => ({
  sessionId: createChatRequestId(),
  messages: [],
});

/** Resets the fields that only matter while an answer is coming. */
const AT_REST = { isStreaming: false, toolName: undefined, thought: undefined, error: undefined };

export const loadedSession = (
  sessionId: string,
  messages: readonly AiAssistantMessage[],
): AiAssistantSession => ({
  sessionId,
  messages: messages.map((message) => ({ ...message, ...AT_REST })),
});

type Patch =
  Partial<AiAssistantMessage> | ((message: AiAssistantMessage) => Partial<AiAssistantMessage>);

/** Changes a message. A session without it stays as it is, so that late answers have no effect on another chat. */
export function patchAiAssistantReply(
  session: AiAssistantSession,
  id: string,
  patch: Patch,
): AiAssistantSession {
  if (!session.messages.some((message) => message.id === id)) return session;
  const change = (message: AiAssistantMessage) => ({
    ...message,
    ...(typeof patch === 'function' ? patch(message) : patch),
  });
  const messages = session.messages.map((one) => (one.id === id ? change(one) : one));
  return { ...session, messages };
}

/** Adds a question, and an empty message for its answer. */
export function appendAiUserMessage(
  session: AiAssistantSession,
  content: string,
  attachments: readonly AiChatAttachment[],
): AiAssistantSession {
  const question: AiAssistantMessage = {
    id: createChatRequestId(),
    role: 'user',
    content,
    ...(attachments.length > 0 && { attachments }),
  };
  return beginAiAssistantReply({ ...session, messages: [...session.messages, question] });
}

function beginAiAssistantReply(session: AiAssistantSession): AiAssistantSession {
  const reply: AiAssistantMessage = {
    id: createChatRequestId(),
    role: 'assistant',
    content: '',
    isStreaming: true,
  };
  return { ...session, messages: [...session.messages, reply] };
}

/** Changes a question and removes everything after it. Undefined when the question is gone. */
export function withEditedQuestion(
  session: AiAssistantSession,
  id: string,
  content: string,
  editId?: string,
): AiAssistantSession | undefined {
  const at = session.messages.findIndex((message) => message.id === id && message.role === 'user');
  const question = session.messages[at];
  if (!question) return undefined;
  const edited = { ...question, ...AT_REST, content, editId };
  return beginAiAssistantReply({
    ...session,
    messages: [...session.messages.slice(0, at), edited],
  });
}

/** A session without the message stays as it is. */
export function withoutMessage(session: AiAssistantSession, id: string): AiAssistantSession {
  const messages = session.messages.filter((message) => message.id !== id);
  return messages.length < session.messages.length ? { ...session, messages } : session;
}

/** The question right before an answer. */
export function findPrecedingUserMessage(
  { messages }: AiAssistantSession,
  id: string,
): AiAssistantMessage | undefined {
  const before = messages[messages.findIndex((message) => message.id === id) - 1];
  return before?.role === 'user' ? before : undefined;
}

/** The messages for the service: all questions, and the answers with a text. */
export function toChatApiMessages(
  messages: readonly AiAssistantMessage[],
  language: AppLocale,
): ChatApiMessage[] {
  const last = messages.findLast(({ role }) => role === 'user');
  return messages
    .filter(({ role, content }) => role === 'user' || content.trim() !== '')
    .map((message) => {
      const { id, role, attachments, editId } = message;
      const isLast = message === last;
      const plain = role === 'user' ? stripDocumentAnalysisHint(message.content) : message.content;
      return {
        id,
        role,
        content: isLast ? withDocumentAnalysisHint(plain, attachments, language) : plain,
        ...(editId && { isEdited: true as const }),
        ...(attachments && { experimental_attachments: attachments }),
      };
    });
}
