import { stripAiMentions } from '@/chat/composer/mentions/aiMention';
import { ApiError } from '@/foundation/api/apiError';
import type { AiChatAttachment } from '@/foundation/api/assistant/files';
import { prepareChatMessageEdit, streamChatApi } from '@/foundation/api/assistant/questions';
import { resolveAiChatModelIdForTurn } from '@/foundation/api/assistant/models';
import { AppError } from '@/foundation/errors/appError';
import { errorText } from '@/foundation/errors/errorText';
import { createStore } from '@/foundation/flow/store';
import { getAppLocale } from '@/foundation/i18n/language';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { perAccount } from '@/foundation/session/perAccount';
import { triggerUcDailySignIn } from '@/tasks/dailySignIn';
import { hasAiChatDocumentAttachment } from '@/ai/attachments/documentAnalysisHint';
import { createPendingAttachments } from '@/ai/attachments/createPendingAttachments';
import { batchTextPerFrame } from './batchTextPerFrame';
import {
  createChatRequestId,
  findPrecedingUserMessage,
  loadedSession,
  newSession,
  patchAiAssistantReply,
  toChatApiMessages,
  withEditedQuestion,
  appendAiUserMessage,
  type AiAssistantMessage,
  type AiAssistantSession,
} from './aiAssistantSession';

/** Longer answers end here: nobody reads on, and every phone has to draw them. */
const MAX_ANSWER_LENGTH = 200_000;

/** One request: which chat it belongs to and what it says are settled when it begins. */
interface Turn {
  session: AiAssistantSession;
  replyId: string;
  editedId?: string;
  requestId?: string;
}

const turnOf = (session: AiAssistantSession, edit: Partial<Turn> = {}): Turn => ({
  session,
  replyId: session.messages.at(-1)?.id ?? '',
  ...edit,
});

/** Nobody answered, or only a gateway; not a service that says itself what went wrong. */
const isUnavailable = (error: unknown) =>
  error instanceof ApiError &&
  (error.reason === 'offline' || (error.reason === 'serverFailed' && error.code !== 500));
const isConflict = (error: unknown) => error instanceof ApiError && error.code === 409;

const FAILURES: Partial<Record<string, PlainTextKey>> = {
  signedOut: 'aiAssistant.errorUnauthorized',
  tooOften: 'aiAssistant.errorRateLimit',
  timeout: 'aiAssistant.errorTimeout',
  offline: 'failure.offline',
};

export function describeAiChatError(error: unknown): string {
  const known = error instanceof AppError ? FAILURES[error.reason] : undefined;
  if (known) return t(known);
  if (isUnavailable(error)) return t('aiAssistant.errorUnavailable');
  return errorText(error, 'aiAssistant.errorGeneric');
}

/** The open chat of one account, the question on its way, and the next one as far as it is written. */
export function createAssistant() {
  const session = createStore(newSession());
  const activeRequest = createStore<AbortController | null>(null);
  const draft = createStore('');
  const pending = createPendingAttachments();

  const patch = (id: string, change: Parameters<typeof patchAiAssistantReply>[2]) =>
    session.set((current) => patchAiAssistantReply(current, id, change));
  const isOpen = ({ sessionId }: AiAssistantSession) => session.get().sessionId === sessionId;

  async function runAiTurn(
    { session: asked, replyId, editedId, requestId }: Turn,
    signal: AbortSignal,
  ) {
    const language = getAppLocale();
    const question = asked.messages.findLast(({ role }) => role === 'user');
    const auth = currentAuthRef.current;
    if (auth) void triggerUcDailySignIn(auth.im.userId);
    const modelId = await resolveAiChatModelIdForTurn();
    let length = 0;
    const words = batchTextPerFrame((text) =>
      patch(replyId, ({ content }) => ({ content: content + text, toolName: undefined })),
    );
    const tell = (change: Partial<AiAssistantMessage>) => {
      words.flush();
      patch(replyId, change);
    };
    try {
      await streamChatApi({
        messages: toChatApiMessages(asked.messages, language, editedId),
        sessionId: asked.sessionId,
        modelId,
        mode: hasAiChatDocumentAttachment(question?.attachments) ? 'deep' : 'simple',
        responseLanguage: language,
        requestId,
        signal,
        handlers: {
          onDelta(text) {
            length += text.length;
            words.add(text);
            return length > MAX_ANSWER_LENGTH ? 'enough' : undefined;
          },
          onThought: (thought) => tell({ thought }),
          onToolStart: (toolName) => tell({ toolName }),
          onReferences: (references) => tell({ references }),
        },
      });
    } finally {
      words.flush();
    }
    patch(replyId, { isStreaming: false, toolName: undefined, thought: undefined });
  }

  /** What came stays; a failure stands below it, unless only the end is missing. */
  function handleAiTurnError(replyId: string, error: unknown, signal: AbortSignal) {
    patch(replyId, ({ content }) => {
      const isWhole = signal.aborted || (isUnavailable(error) && content.trim() !== '');
      return {
        isStreaming: false,
        toolName: undefined,
        error: isWhole ? undefined : describeAiChatError(error),
      };
    });
  }

  /** Also those whose chat was left: their answers go on, and are found in the history. */
  const unfinishedRequests = new Set<AbortController>();

  /** One question at a time in the open chat, which can be stopped from its first moment on. */
  async function runExclusively(work: (signal: AbortSignal) => Promise<void>): Promise<void> {
    if (activeRequest.get()) return;
    const turn = new AbortController();
    unfinishedRequests.add(turn);
    activeRequest.set(turn);
    try {
      await work(turn.signal);
    } finally {
      unfinishedRequests.delete(turn);
      activeRequest.set((now) => (now === turn ? null : now));
    }
  }

  const answer = (turn: Turn, signal: AbortSignal) =>
    runAiTurn(turn, signal).catch((error: unknown) =>
      handleAiTurnError(turn.replyId, error, signal),
    );

  const begin = (question: string, files: readonly AiChatAttachment[]) => {
    session.set((current) => appendAiUserMessage(current, question, files));
    return turnOf(session.get());
  };

  const ask = (question: string, files: readonly AiChatAttachment[]) =>
    runExclusively(async (signal) => {
      const turn = begin(question, files);
      try {
        await runAiTurn(turn, signal);
      } catch (error) {
        if (!isConflict(error) || !isOpen(turn.session))
          return handleAiTurnError(turn.replyId, error, signal);
        // The chat has gone on elsewhere: the question begins a new one.
        session.set(newSession());
        await answer(begin(question, files), signal);
      }
    });

  return {
    session,
    activeRequest,
    draft,
    pending,

    /** Puts what is written, with its files. False when there is nothing to ask yet. */
    sendAiPrompt(): boolean {
      const question = stripAiMentions(draft.get());
      const files = pending.readyAiChatAttachments();
      if (
        activeRequest.get() ||
        pending.hasAiChatUploadingAttachment() ||
        (!question && files.length === 0)
      )
        return false;
      draft.set('');
      pending.clear();
      void ask(question || t('aiAssistant.attachmentOnlyPrompt'), files);
      return true;
    },

    /** Asks again with other words; everything after the question goes, once the service agrees. */
    resendAiUserMessage: (messageId: string, text: string) =>
      runExclusively(async (signal) => {
        const asked = session.get();
        const content = text.trim();
        const requestId = createChatRequestId();
        const chatId = asked.sessionId;
        const isKnown = await prepareChatMessageEdit({
          chatId,
          messageId,
          content,
          requestId,
          signal,
        }).catch((error: unknown) => {
          if (signal.aborted) return undefined;
          throw error;
        });
        if (isKnown === undefined) return;
        const before = withEditedQuestion(asked, messageId, content);
        // Another chat may be open by now.
        if (!before || session.get() !== asked) return;
        // What the service keeps under this chat has gone on without the question.
        const edited = isKnown ? before : { ...before, sessionId: newSession().sessionId };
        session.set(edited);
        await answer(turnOf(edited, isKnown ? { editedId: messageId, requestId } : {}), signal);
      }),

    /** The question that an answer belongs to. */
    questionOf: (answerId: string) => findPrecedingUserMessage(session.get(), answerId),

    abortActiveAiAssistantRequest: () => activeRequest.get()?.abort(),

    loadAiAssistantSession(id: string, messages: readonly AiAssistantMessage[]) {
      // While its answer comes, the open chat knows more than the history.
      if (activeRequest.get() && session.get().sessionId === id) return;
      activeRequest.set(null);
      session.set(loadedSession(id, messages));
    },

    /** Leaves the open chat to the history and begins another. */
    resetAiAssistantSession() {
      activeRequest.get()?.abort();
      session.set(newSession());
    },

    /** Nobody waits for anything any more. */
    end() {
      for (const turn of unfinishedRequests) turn.abort();
      session.set(newSession());
    },
  };
}

export type Assistant = ReturnType<typeof createAssistant>;

/** Ends with its account: whoever signs in next finds an assistant of their own. */
export const assistantOfAccount = perAccount(createAssistant);
