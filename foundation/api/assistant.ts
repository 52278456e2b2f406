/*
 * Talks to the assistant's service about questions, edits, files and stored chats, and shares
 * turns through the app's own API. Calls to the service take their base from `serviceBase`, which
 * fails when none is configured. An answer runs from `streamChatApi`, which posts the question, to
 * `tellPiece`, which checks each event and calls the caller's handlers; "enough" travels back the
 * same way to end the stream. An edit is prepared first, and the question that follows carries its
 * `requestId`.
 */
import { infiniteQueryOptions } from '@tanstack/react-query';
import * as z from 'zod/mini';
import { getChatApiBaseUrl } from '@/foundation/config/appConfig';
import { count, flag, id, listOf, made, readAs, text } from '@/foundation/schemas/schemas';
import { appendFile } from '@/platform/files/appendFile';
import { apiError, ApiError } from './apiError';
import { api } from './client';
import { postForEvents, type ServerEvent } from './eventStream';
import { getApiBaseUrl } from './transport';

/** A file at the assistant's service, as questions take it along. */
export interface AiChatAttachment {
  url: string;
  name: string;
  contentType: string;
  /** Bytes. */
  size?: number;
}

/** A source that stands under an answer. */
export interface ChatApiReference {
  title: string;
  url: string;
}

export interface ChatApiMessage {
  id: string;
  role: 'user' | 'assistant';
  content: string;
  isEdited?: true;
  experimental_attachments?: readonly AiChatAttachment[];
}

const ANSWER_LIMIT_MS = 120_000;
const UPLOAD_LIMIT_MS = 120_000;
const PAGE = 30;

/**
 * Fails with 503 before any request when no address is set. `isServiceFile` can meet this failure
 * too, but only for http addresses, as https ones pass before the base is needed.
 */
function serviceBase(): string {
  const base = getChatApiBaseUrl();
  if (!base) throw apiError(503, 'aiAssistant.errorUnavailable');
  return base;
}

const isWebAddress = (address: string) => /^https?:\/\/[^\s/]/i.test(address);
const originOf = (address: string) => /^https?:\/\/[^/?#]+/i.exec(address)?.[0].toLowerCase();

/** Whether a file can have come from the service: plain addresses only of its own, and none of this device. */
export const isServiceFile = (url: string): boolean =>
  /^https:\/\/[^\s/]/i.test(url) ||
  (isWebAddress(url) && originOf(url) === originOf(serviceBase()));

// ---- what the service says ----

const maybeReference = made(z.object({ title: text, url: text }), ({ title, url }) => {
  // A list of one or none, so that a bad source drops out without failing its neighbours. A blank
  // title is replaced by the trimmed address.
  const address = url.trim();
  return isWebAddress(address) ? [{ title: title.trim() || address, url: address }] : [];
});
/**
 * Joins those short lists: [[a], [], [b]] becomes [a, b].
 */
const references = made(listOf(maybeReference), (all): ChatApiReference[] => all.flat());

/**
 * `role` has no fallback, unlike `id`: a message with any other role fails this schema.
 */
const historyMessage = z.object({
  id: z.catch(id, ''),
  role: z.enum(['user', 'assistant']),
  content: text,
  references,
  experimental_attachments: listOf(z.object({ url: text, name: text, contentType: text })),
});
export type ChatHistoryMessage = z.infer<typeof historyMessage>;

const summary = z.object({ id, title: text, createdAt: text });
export type ChatHistorySummary = z.infer<typeof summary>;

const historyPage = z.object({ chats: listOf(summary), hasMore: flag });
const historyDetail = z.object({ id, messages: listOf(historyMessage) });

const piece = z.object({
  type: text,
  data: z.catch(
    z.object({
      content: text,
      isComplete: flag,
      references,
      toolName: text,
      error: text,
      message: text,
    }),
    { content: '', isComplete: false, references: [], toolName: '', error: '', message: '' },
  ),
});

export interface ChatStreamHandlers {
  /** "enough" ends the answer. */
  onDelta(text: string): 'enough' | void;
  onThought(text: string): void;
  onToolStart(toolName: string): void;
  onReferences(references: ChatApiReference[]): void;
}

/**
 * Data that isn't JSON becomes undefined, which `piece` rejects, so `tellPiece` skips the event.
 * This is also what happens to "[DONE]" under a name other than "end".
 */
function parsed(data: string): unknown {
  try {
    return JSON.parse(data);
  } catch {
    return undefined;
  }
}

/** Hands on what an event of an answer says; fails with the words of one that tells of a failure. */
export function tellPiece({ name, data }: ServerEvent, to: ChatStreamHandlers): 'enough' | void {
  if (name === 'end' && data === '[DONE]') return 'enough';
  const read = readAs(piece, parsed(data));
  if (!read) return;
  const { type, data: said } = read;
  if (name === 'error' || type === 'error') {
    // The first text that isn't empty wins: an empty `error` with the message "No" gives "No".
    // With `??` the empty `error` would win.
    const serverText = said.error || said.message || said.content || undefined;
    // The explicit reason matters: from the code 502 alone, `ApiError` would derive
    // "serverFailed".
    throw new ApiError(502, serverText ?? 'AI request failed', { reason: 'refused', serverText });
  }
  if (type === 'thought') to.onThought(said.content);
  if (type === 'tool_start') to.onToolStart(said.toolName);
  if (type !== 'response') return;
  // Sources are handed on before the check for completeness, so those on a closing piece still
  // arrive.
  if (said.references.length > 0) to.onReferences(said.references);
  // The content of a complete piece is dropped, and such a piece doesn't end the answer by itself.
  // Otherwise the handler's own verdict is returned, so its "enough" reaches the stream.
  return said.isComplete || !said.content ? undefined : to.onDelta(said.content);
}

// ---- questions ----

export interface ChatStreamRequest {
  messages: readonly ChatApiMessage[];
  sessionId: string;
  modelId: number;
  mode: 'simple' | 'deep';
  responseLanguage: 'zh' | 'en';
  /** Of the edit that was prepared before. */
  requestId?: string;
  signal: AbortSignal;
  handlers: ChatStreamHandlers;
}

/** Asks the assistant; the answer goes to the handlers as it comes. */
export function streamChatApi({ sessionId, signal, handlers, ...question }: ChatStreamRequest) {
  // The session id travels as `id`, next to the remaining fields of the question. As this function
  // isn't async, a missing service address throws at the call itself and not through the result.
  return postForEvents(
    '/api/nest/chat',
    { ...question, id: sessionId },
    {
      base: serviceBase(),
      failed: 'aiAssistant.errorUnavailable',
      signal,
      limitMs: ANSWER_LIMIT_MS,
      onEvent: (event) => tellPiece(event, handlers),
    },
  );
}

/** False where the service doesn't know the message: it is then asked as if it were new. */
export async function prepareChatMessageEdit(edit: {
  chatId: string;
  messageId: string;
  content: string;
  requestId: string;
  signal: AbortSignal;
}): Promise<boolean> {
  // `messageId` goes into the path; the chat, content and request ids stay in the body.
  const { messageId, signal, ...sent } = edit;
  const path = `/api/nest/chat/messages/${encodeURIComponent(messageId)}/edit`;
  // The new text is sent twice, as `content` and as a single text part.
  const body = { ...sent, parts: [{ type: 'text', text: sent.content }] };
  try {
    await api.post(path, body, { base: serviceBase(), failed: 'aiAssistant.errorGeneric', signal });
    return true;
  } catch (error) {
    // Only a 404 becomes false; every other failure goes on to the caller.
    if (error instanceof ApiError && error.code === 404) return false;
    throw error;
  }
}

// ---- files ----

const uploaded = z.object({
  url: z.string().check(z.regex(/\S/)),
  filename: text,
  fileType: text,
  size: count,
});

interface LocalFile {
  uri: string;
  name: string;
  type: string;
  size: number;
}

export async function uploadAiChatAttachment(file: LocalFile): Promise<AiChatAttachment> {
  const form = new FormData();
  await appendFile(form, file.uri, file.name, file.type);
  const kept = await api.post('/api/nest/files/upload', form, {
    base: serviceBase(),
    read: uploaded,
    failed: 'aiAssistant.attachmentUploadFailed',
    limitMs: UPLOAD_LIMIT_MS,
  });
  // What the service reports comes first; an empty name or type, or a size of 0, gives way to the
  // local file's value.
  return {
    url: kept.url.trim(),
    name: kept.filename || file.name,
    contentType: kept.fileType || file.type,
    size: kept.size || file.size,
  };
}

// ---- stored chats ----

/** The chats with these words, or the newest ones; only a search has further pages. */
export const chatHistoryQuery = (words: string) =>
  infiniteQueryOptions({
    queryKey: ['assistant', 'history', words],
    queryFn: ({ pageParam, signal }) =>
      api.get(words ? '/api/nest/chat-history/search' : '/api/nest/chat-history', {
        base: serviceBase(),
        read: historyPage,
        failed: 'aiAssistant.historyLoadFailed',
        query: { q: words, limit: PAGE, starting_after: pageParam },
        signal,
      }),
    initialPageParam: '',
    // The cursor is the creation time of the last chat on the page. A search for "gas" with
    // `hasMore` set continues after that time; without words, chats or a time the result is
    // undefined, which means no further page.
    getNextPageParam: ({ chats, hasMore }) =>
      (words && hasMore && chats.at(-1)?.createdAt) || undefined,
    staleTime: 0,
  });

export const getChatHistoryDetail = (chatId: string) =>
  api.get(`/api/nest/chat-history/${encodeURIComponent(chatId)}`, {
    base: serviceBase(),
    read: historyDetail,
    failed: 'aiAssistant.historyOpenFailed',
  });

export const deleteChatHistory = (chatId: string) =>
  api.delete('/api/nest/chat/session', {
    base: serviceBase(),
    failed: 'aiAssistant.historyDeleteFailed',
    query: { id: chatId },
  });

// ---- sharing ----

export interface SharedTurn {
  q: string;
  a: string;
  attachments?: readonly AiChatAttachment[];
}

/** Gives the address under which everybody can read these turns. */
export async function createAiShare(chatId: string, turns: readonly SharedTurn[]): Promise<string> {
  // Copies just these three fields, so anything else that a turn object carries stays out of the
  // request.
  const share = { chatId, turns: turns.map(({ q, a, attachments }) => ({ q, a, attachments })) };
  const { url } = await api.post('/api/ai/share', share, {
    read: z.object({ url: z.string().check(z.minLength(1)) }),
    failed: 'aiAssistant.shareFailed',
  });
  // An answer of "/s/1" is appended to the API's base address; a full address is returned
  // unchanged.
  return url.startsWith('/') ? getApiBaseUrl() + url : url;
}
