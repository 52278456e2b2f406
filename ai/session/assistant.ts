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
import { authUserScope } from '@/foundation/session/session.types';
import { postUcDailySignIn } from '@/tasks/dailySignIn';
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
  withoutMessage,
  appendAiUserMessage,
  type AiAssistantMessage,
  type AiAssistantSession,
} from './aiAssistantSession';

/** Longer answers are cut, since every phone has to render them. */
const MAX_ANSWER_LENGTH = 200_000;

/** A request. Its chat and content are fixed when it begins. */
interface Turn {
  session: AiAssistantSession;
  replyId: string;
}

const turnOf = (session: AiAssistantSession): Turn => ({
  session,
  replyId: session.messages.at(-1)?.id ?? '',
});

/** No answer, or only one from a gateway; a service that reports its own error is available. */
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

/** The assistant of an account: the open chat, the running request, and the draft of the next question. */
export function createAssistant() {
  const session = createStore(newSession());
  const activeRequest = createStore<AbortController | null>(null);
  const draft = createStore('');
  const pending = createPendingAttachments();

  const patch = (id: string, change: Parameters<typeof patchAiAssistantReply>[2]) =>
    session.set((current) => patchAiAssistantReply(current, id, change));
  const isOpen = ({ sessionId }: AiAssistantSession) => session.get().sessionId === sessionId;

  async function runAiTurn({ session: asked, replyId }: Turn, signal: AbortSignal) {
    const language = getAppLocale();
    const question = asked.messages.findLast(({ role }) => role === 'user');
    const changed = asked.messages.filter(({ editId }) => editId);
    const userId = authUserScope(currentAuthRef.current);
    if (userId) void postUcDailySignIn(userId);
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
        messages: toChatApiMessages(asked.messages, language),
        sessionId: asked.sessionId,
        modelId,
        mode: hasAiChatDocumentAttachment(question?.attachments) ? 'deep' : 'simple',
        responseLanguage: language,
        requestId: changed.at(-1)?.editId,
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
      // Once it answers, the service has the change, also where the answer was stopped.
      if (length > 0) for (const { id } of changed) patch(id, { editId: undefined });
    }
    patch(replyId, { isStreaming: false, toolName: undefined, thought: undefined });
  }

  /** The part of the answer that has come stays. An error shows below it, unless only the end is missing. */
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

  /** Includes requests of chats that were left: their answers go on, and are found in the history. */
  const unfinishedRequests = new Set<AbortController>();

  /** Runs one request at a time in the open chat. It can be stopped from the start. */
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
        // The chat was continued on another device, so the question begins a new one.
        session.set(newSession());
        await answer(begin(question, files), signal);
      }
    });

  return {
    session,
    activeRequest,
    draft,
    pending,

    /** Sends the draft with its files. False while it can't be sent, such as when it is empty. */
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

    /** Sends a changed question. Everything after it is removed once the service agrees, which `onAgreed` hears. */
    resendAiUserMessage: (messageId: string, text: string, onAgreed?: () => void) =>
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
        const editId = isKnown ? requestId : undefined;
        const before = withEditedQuestion(asked, messageId, content, editId);
        // Another chat may be open by now.
        if (!before || session.get() !== asked) return;
        // The service doesn't have this question. The newest one may only have got lost on its way and goes on in this
        // chat; an earlier one would take away questions that the service keeps, so the edited chat gets a new id.
        const isNewest = asked.messages.findLast(({ role }) => role === 'user')?.id === messageId;
        const edited =
          isKnown || isNewest ? before : { ...before, sessionId: newSession().sessionId };
        session.set(edited);
        onAgreed?.();
        await answer(turnOf(edited), signal);
      }),

    /** Only on this screen: the service keeps the message. False when it is gone already. */
    removeAiAssistantMessage(id: string): boolean {
      const before = session.get();
      session.set(withoutMessage(before, id));
      return session.get() !== before;
    },

    /** The question that an answer belongs to. */
    questionOf: (answerId: string) => findPrecedingUserMessage(session.get(), answerId),

    abortActiveAiAssistantRequest: () => activeRequest.get()?.abort(),

    loadAiAssistantSession(id: string, messages: readonly AiAssistantMessage[]) {
      // While an answer is coming, the open chat is newer than the history.
      if (activeRequest.get() && session.get().sessionId === id) return;
      activeRequest.set(null);
      session.set(loadedSession(id, messages));
    },

    /** Begins a new chat; the old one stays in the history. */
    resetAiAssistantSession() {
      activeRequest.get()?.abort();
      session.set(newSession());
    },

    /** Stops all requests at the sign-out. */
    end() {
      for (const turn of unfinishedRequests) turn.abort();
      session.set(newSession());
    },
  };
}

export type Assistant = ReturnType<typeof createAssistant>;

/** Each account has its own assistant, which ends with the session. */
export const assistantOfAccount = perAccount(createAssistant);
