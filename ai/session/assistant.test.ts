/*
 * Drives an assistant from `createAssistant` against a mocked service. Each request that reaches
 * the mock of `streamChatApi` is added to `lines` and stays open until it is ended, failed or
 * aborted, so the tests decide in which order words, errors and stops arrive. `ask` sends a
 * question, `line` waits for a request by its index, and `rest` waits until the open chat has no
 * active request. `said` and `lastError` then read what the open chat shows.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { ApiError, apiError } from '@/foundation/api/apiError';
import {
  prepareChatMessageEdit,
  streamChatApi,
  type ChatStreamRequest,
} from '@/foundation/api/assistant/questions';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { createAssistant, type Assistant } from './assistant';

vi.mock('@/foundation/api/assistant/questions');
// `runAiTurn` awaits the model before it calls the service, so a request is not in `lines` yet
// when `ask` returns.
vi.mock('@/foundation/api/assistant/models', () => ({
  resolveAiChatModelIdForTurn: async () => 30,
}));
// A turn signs in for the day when there is an account, as in the tests of refused questions.
vi.mock('@/tasks/dailySignIn');

/**
 * A request in progress: `end` resolves the promise of `streamChatApi`, `fail` rejects it.
 */
interface Line {
  request: ChatStreamRequest;
  end(): void;
  fail(error: Error): void;
}
let lines: Line[];
let assistant: Assistant;

beforeEach(() => {
  lines = [];
  assistant = createAssistant();
  // By default the service knows the question that is edited, so the chat keeps its id.
  vi.mocked(prepareChatMessageEdit).mockResolvedValue(true);
  vi.mocked(streamChatApi).mockImplementation(
    (request) =>
      new Promise((end, fail) => {
        const stop = () => fail(Object.assign(new Error('Aborted'), { name: 'AbortError' }));
        // A signal that was aborted earlier sends no event any more, so it has to be checked here.
        // The request is still added to `lines`.
        if (request.signal.aborted) stop();
        request.signal.addEventListener('abort', stop);
        lines.push({ request, end, fail });
      }),
  );
});

/**
 * `expect.unreachable` throws while the request is missing, which makes `waitFor` try again.
 */
const line = (at: number) => vi.waitFor(() => lines[at] ?? expect.unreachable());
const rest = () => vi.waitFor(() => expect(assistant.activeRequest.get()).toBeNull());
const said = () => assistant.session.get().messages.map(({ content }) => content);
const lastError = () => assistant.session.get().messages.at(-1)?.error;
/**
 * The check of the result catches a test that asks while another request is still active, since
 * the question would then not be sent.
 */
function ask(text: string) {
  assistant.draft.set(text);
  expect(assistant.sendAiPrompt()).toBe(true);
}
/**
 * The words wait for the next frame, but the end of the stream flushes them, so they are in the
 * session once `rest` is over.
 */
async function answer(at: number, text: string) {
  const { request, end } = await line(at);
  request.handlers.onDelta(text);
  end();
  await rest();
}

it('a question goes to the chat in which it was asked, whichever is open by then', async () => {
  const { sessionId } = assistant.session.get();
  ask('@AI what is gas?');
  // Loading the open chat from the history does nothing while its answer is coming; otherwise the
  // empty list would wipe out the question.
  assistant.loadAiAssistantSession(sessionId, []);
  expect(said()).toEqual(['what is gas?', '']);
  // Opening another chat frees `activeRequest` without aborting the first request, which goes on
  // as `lines[0]`.
  assistant.loadAiAssistantSession('other', [{ id: 'o', role: 'user', content: 'Older' }]);
  // This chat takes a question while the other one still waits for its answer.
  ask('And now?');
  await answer(1, 'Now this');
  await answer(0, 'A fee');
  const asked = lines.map(({ request }) => [request.sessionId, request.messages.at(-1)?.content]);
  expect(asked).toEqual([
    [sessionId, 'what is gas?'],
    ['other', 'And now?'],
  ]);
  // 'A fee' is missing, because its reply has no message with that id in the chat that is open
  // now.
  expect(said()).toEqual(['Older', 'And now?', 'Now this']);
});

it('stop works before the service has been asked, and keeps what has come', async () => {
  ask('One');
  // Comes in the same tick as the question, while the model is still being awaited.
  assistant.abortActiveAiAssistantRequest();
  await rest();
  expect([said(), lastError()]).toEqual([['One', ''], undefined]);
  ask('Two');
  // The stopped question has left an entry in `lines` too, so the next request is found at the
  // current length, 1.
  const { request } = await line(lines.length);
  request.handlers.onDelta('Half an');
  assistant.abortActiveAiAssistantRequest();
  await rest();
  expect(said()).toEqual(['One', '', 'Two', 'Half an']);
  // The answer that says nothing is not told.
  expect(request.messages.map(({ content }) => content)).toEqual(['One', 'Two']);
});

// Each row has the error, the words that came before it, and the message expected, where undefined
// stands for none. Words hide the error only if the service can't be reached: 'Half' shows nothing
// after a broken line, but does show the timeout.
it.each([
  ['nobody answers', apiError(0, 'aiAssistant.errorUnavailable'), '', /No connection/],
  [
    'the line breaks after some words',
    apiError(0, 'aiAssistant.errorUnavailable'),
    'Half',
    undefined,
  ],
  ['it takes too long', new ApiError(0, 'x', { errorCode: 'TIMEOUT' }), 'Half', /timed out/],
  ['it is asked too often', new ApiError(429, 'x'), '', /Too many/],
  [
    'the service says why',
    new ApiError(502, 'x', { reason: 'refused', serverText: 'The model sleeps' }),
    'Half',
    /^The model sleeps$/,
  ],
  ['a gateway sends a page', new ApiError(502, '<html>'), '', /temporarily unavailable/],
])('when %s', async (_case, error, words, told) => {
  ask('One');
  const { request, fail } = await line(0);
  if (words) request.handlers.onDelta(words);
  fail(error);
  await rest();
  expect(said()).toEqual(['One', words]);
  if (told) expect(lastError()).toMatch(told);
  else expect(lastError()).toBeUndefined();
});

it('goes on in the same chat after a changed question that was stopped on its way', async () => {
  for (const [at, text] of ['One', 'Two'].entries()) {
    ask(text);
    await answer(at, `${text}!`);
  }
  const { sessionId, messages } = assistant.session.get();
  void assistant.resendAiUserMessage(messages[0]?.id ?? '', 'Uno');
  // Waits for the request itself, so that the stop comes after the service has agreed to the
  // change but before any word of the answer.
  await line(2);
  assistant.abortActiveAiAssistantRequest();
  await rest();
  ask('Three');
  await answer(3, 'Three!');
  ask('Four');
  await answer(4, 'Four!');
  // The service may still have what the change takes away, until it has answered.
  const asked = lines
    .slice(3)
    .map(({ request }) => [
      request.sessionId,
      request.messages.map(({ content, isEdited }) => (isEdited ? `${content}, edited` : content)),
    ]);
  // No word came for 'Uno', so its `editId` stays and the next request repeats the mark. 'Three!'
  // is the first answer after the change and clears it, so the request for 'Four' has none.
  expect(asked).toEqual([
    [sessionId, ['Uno, edited', 'Three']],
    [sessionId, ['Uno', 'Three', 'Three!', 'Four']],
  ]);

  // Once it answers it has the change: from then on, another device may have asked there too.
  void assistant.resendAiUserMessage(messages[0]?.id ?? '', 'Eins');
  // A single piece of text is enough to clear the mark, even though the answer is stopped right
  // after it.
  (await line(5)).request.handlers.onDelta('Ei');
  assistant.abortActiveAiAssistantRequest();
  await rest();
  ask('Five');
  const { request } = await line(6);
  expect(request.requestId).toBeUndefined();
  expect(request.messages.some(({ isEdited }) => isEdited)).toBe(false);
});

/**
 * The general message, expected where the service gives no text that can be shown.
 */
const UNSENT = 'Couldn’t send. Please try again.';
// Each row has the status, the body and the message expected. A bare status name or a code such as
// 'invalid' gives way to `message`; text in Chinese or of 200 characters is replaced by `UNSENT`;
// a page or a bare status name as the whole body counts as a gateway's.
it.each([
  [400, { error: 'Ask less', message: 'Failed' }, 'Ask less'],
  [400, { error: 'Bad Request', message: 'Ask less' }, 'Ask less'],
  [400, { error: 'invalid', message: 'Ask less' }, 'Ask less'],
  [415, { error: 'Unsupported Media Type', message: 'Ask less' }, 'Ask less'],
  [400, 'Ask less', 'Ask less'],
  [400, { message: '问题太长' }, UNSENT],
  [400, { message: 'Ask less. '.repeat(20) }, UNSENT],
  [404, {}, UNSENT],
  [400, '<html>', /temporarily unavailable/],
  [400, 'Bad Request', /temporarily unavailable/],
])('a question that is refused with %i %j says so', async (status, body, told) => {
  // Takes the real function from behind the mock, so that the reading of the response is tested as
  // well.
  const { streamChatApi: send } = await vi.importActual<{ streamChatApi: typeof streamChatApi }>(
    '@/foundation/api/assistant/questions',
  );
  vi.mocked(streamChatApi).mockImplementation(send);
  window.__VORNA_APP_CONFIG__ = { CHAT_API_BASE_URL: 'https://ai.test' };
  currentAuthRef.current = { accessToken: 'token', user: {}, im: { userId: 'me' } } as AuthData;
  const text = typeof body === 'string' ? body : JSON.stringify(body);
  vi.stubGlobal('fetch', async () => new Response(text, { status }));
  ask('One');
  await rest();
  // The account and the stubbed `fetch` would otherwise carry over to the following tests.
  currentAuthRef.current = null;
  vi.unstubAllGlobals();
  expect(lastError()).toMatch(told);
});

it('takes an answer away, and adds nothing to it that still comes', async () => {
  ask('One');
  const { request, end } = await line(0);
  const { id = '' } = assistant.session.get().messages[1] ?? {};
  // The second call finds no message with this id, leaves the session as it is and returns false.
  expect([id, id].map(assistant.removeAiAssistantMessage)).toEqual([true, false]);
  request.handlers.onDelta('One!');
  end();
  await rest();
  expect(said()).toEqual(['One']);
});

it('a chat that has gone on elsewhere is left, and the question begins a new one, once', async () => {
  const { sessionId } = assistant.session.get();
  ask('One');
  (await line(0)).fail(new ApiError(409, 'x'));
  // The repeated question goes through `answer`, which shows a second conflict as an error instead
  // of beginning yet another chat.
  (await line(1)).fail(new ApiError(409, 'x', { serverText: 'Again' }));
  await rest();
  expect(lines).toHaveLength(2);
  expect(assistant.session.get().sessionId).not.toBe(sessionId);
  expect([said(), lastError()]).toEqual([['One', ''], 'Again']);
});

it('asks a question that got lost on its way again in the same chat', async () => {
  const { sessionId } = assistant.session.get();
  ask('One');
  await answer(0, 'One!');
  ask('Two');
  (await line(1)).fail(apiError(0, 'failure.offline'));
  await rest();
  // The service doesn't know the question, but as the newest one it may stay in its chat.
  vi.mocked(prepareChatMessageEdit).mockResolvedValue(false);
  const lost = assistant.session.get().messages[2];
  void assistant.resendAiUserMessage(lost?.id ?? '', 'Two');
  await answer(2, 'Two!');
  expect(lines[2]?.request.sessionId).toBe(sessionId);
  expect(said()).toEqual(['One', 'One!', 'Two', 'Two!']);
});

// Each row says whether the service knows the question, which mark the message then carries, and
// which `requestId` is sent.
it.each([
  [true, { isEdited: true }, expect.any(String)],
  [false, {}, undefined],
])(
  'a question put differently takes away what followed, in a new chat where it is unknown; known: %s',
  async (isKnown, mark, requestId) => {
    for (const [at, text] of ['One', 'Two'].entries()) {
      ask(text);
      await answer(at, `${text}!`);
    }
    vi.mocked(prepareChatMessageEdit).mockResolvedValue(isKnown);
    const { messages, sessionId } = assistant.session.get();
    const [first] = messages;
    void assistant.resendAiUserMessage(first?.id ?? '', 'Uno');
    await answer(2, 'Uno!');
    // 'One' is not the newest question, so where it is unknown the edited chat gets a new id.
    expect(lines[2]?.request.sessionId === sessionId).toBe(isKnown);
    expect(said()).toEqual(['Uno', 'Uno!']);
    expect(lines[2]?.request.messages).toEqual([
      { id: first?.id, role: 'user', content: 'Uno', ...mark },
    ]);
    expect(lines[2]?.request.requestId).toEqual(requestId);
    expect(assistant.session.get().messages[0]?.editId).toBeUndefined();

    // The session changes only after the service has agreed, so a failure here leaves the messages
    // alone and still frees the active request.
    vi.mocked(prepareChatMessageEdit).mockRejectedValue(new ApiError(500, 'x'));
    await expect(assistant.resendAiUserMessage(first?.id ?? '', 'Eins')).rejects.toThrow();
    expect([said(), assistant.activeRequest.get()]).toEqual([['Uno', 'Uno!'], null]);
  },
);
