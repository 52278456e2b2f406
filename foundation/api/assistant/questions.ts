import { postForEvents } from '@/foundation/api/eventStream';
import { api } from '@/foundation/api/client';
import { ApiError } from '@/foundation/api/apiError';
import type { AiChatAttachment } from './files';
import { type ChatStreamHandlers, processSseFrame } from './answers';
import { serviceBase } from './assistantCalls';

export interface ChatApiMessage {
  id: string;
  role: 'user' | 'assistant';
  content: string;
  isEdited?: true;
  experimental_attachments?: readonly AiChatAttachment[];
}

const ANSWER_LIMIT_MS = 120_000;

export interface ChatStreamRequest {
  messages: readonly ChatApiMessage[];
  sessionId: string;
  modelId: number;
  mode: 'simple' | 'deep';
  responseLanguage: 'zh' | 'en';
  /** For an edited question: the `requestId` that `prepareChatMessageEdit` was called with. */
  requestId?: string;
  signal: AbortSignal;
  handlers: ChatStreamHandlers;
}

/** Asks the assistant; the answer goes to the handlers as it comes. */
export function streamChatApi({ sessionId, signal, handlers, ...question }: ChatStreamRequest) {
  return postForEvents(
    '/api/nest/chat',
    { ...question, id: sessionId },
    {
      base: serviceBase(),
      failed: 'aiAssistant.errorGeneric',
      signal,
      limitMs: ANSWER_LIMIT_MS,
      onEvent: (event) => processSseFrame(event, handlers),
    },
  );
}

const messagePath = (messageId: string, what: string) =>
  `/api/nest/chat/messages/${encodeURIComponent(messageId)}/${what}`;

/**
 * Announces a changed question, which is sent next. False if the service doesn't know the message: it is then sent as a
 * new question.
 */
export async function prepareChatMessageEdit(edit: {
  chatId: string;
  messageId: string;
  content: string;
  requestId: string;
  signal: AbortSignal;
}): Promise<boolean> {
  const { messageId, signal, ...sent } = edit;
  const path = messagePath(messageId, 'edit');
  const body = { ...sent, parts: [{ type: 'text', text: sent.content }] };
  try {
    await api.post(path, body, { base: serviceBase(), failed: 'aiAssistant.errorGeneric', signal });
    return true;
  } catch (error) {
    if (error instanceof ApiError && error.code === 404) return false;
    throw error;
  }
}

/** Deletes what follows a message in a stored chat. */
export const deleteTrailingChatMessages = (chatId: string, messageId: string) =>
  api.deleteWith(
    messagePath(messageId, 'trailing'),
    { chatId },
    { base: serviceBase(), failed: 'aiAssistant.errorGeneric' },
  );
