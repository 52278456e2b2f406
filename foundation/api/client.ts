import { singleFlight } from '@/foundation/flow/singleFlight';
import type { Phrase } from '@/foundation/i18n/texts';
import { readAs, type Schema } from '@/foundation/schemas/schemas';
import { accessToken } from '@/foundation/session/accessToken';
import { shouldForceLogoutFromApiError } from '@/foundation/session/forceLogout';
import { apiError, ApiError } from './apiError';
import { getAuthMe } from './authMe';
import { mergeUserCenterHeaders, type Headers } from './headers';
import {
  refusalOf,
  sendJson,
  failingCode,
  withinTime,
  type Answer,
  type RequestOptions,
} from './transport';

const LIMIT_MS = 20_000;

/** Leaves out of an address what is not there. */
export type Query = Record<string, string | number | boolean | null | undefined>;

export interface Call {
  /** Said where the server has no words of its own. */
  failed: Phrase;
  query?: Query;
  /** Ends the call when nobody waits for it any more, as a query's own does. */
  signal?: AbortSignal;
  /** Whose call it is: the session's own when left out, nobody's with null. */
  token?: string | null;
  /** Beside those that every call has. */
  headers?: Headers;
  limitMs?: number;
  /** Of a service beside the core API. */
  base?: string;
}

export interface ReadingCall<T> extends Call {
  /** Of the answer's `data`, or of the whole answer where it has none. */
  read: Schema<T>;
}

/** What is sent: a record goes as JSON, a form as it is. */
export type Sent = object | FormData | undefined;

function addressOf(path: string, query: Query = {}): string {
  const filled = Object.entries(query).flatMap(([name, value]) => {
    const said = String(value ?? '').trim();
    return said ? [[name, said]] : [];
  });
  return filled.length > 0 ? `${path}?${new URLSearchParams(filled)}` : path;
}

/** A refusal may mean that the session is over, or only that this path is not for this user: the user centre knows. */
const askWhetherItIsOver = singleFlight(
  (token: string) =>
    getAuthMe(token).then(
      () => undefined,
      () => undefined,
    ),
  (token) => token,
);

function refused(answer: Answer, failed: Phrase, token: string | null): ApiError {
  const said = refusalOf(answer);
  const code = answer.isOk ? (failingCode(answer) ?? answer.status) : answer.status;
  const { errorCode, userStatus, appealToken, serverText } = said;
  const error = new ApiError(code, said.message, {
    errorCode,
    userStatus,
    appealToken,
    serverText,
    text: failed,
  });
  if (token && shouldForceLogoutFromApiError(error)) void askWhetherItIsOver(token);
  return error;
}

async function ask<T>(
  method: RequestOptions['method'],
  path: string,
  sent: Sent,
  call: Call | ReadingCall<T>,
): Promise<T | undefined> {
  const { failed, query, signal, limitMs = LIMIT_MS, base } = call;
  const token = call.token === undefined ? accessToken() : call.token;
  const headers = { ...mergeUserCenterHeaders(path, token), ...call.headers };
  const content = sent instanceof FormData ? { form: sent } : { body: sent };
  const answer = await withinTime(
    limitMs,
    'request timeout',
    (limit) =>
      sendJson(addressOf(path, query), { method, headers, signal: limit, base, ...content }),
    signal,
  );
  if (!answer.isOk || failingCode(answer) !== undefined) throw refused(answer, failed, token);
  if (!('read' in call)) return undefined;
  const read = readAs(call.read, answer.body.data ?? answer.body);
  if (read === undefined) throw apiError(-1, failed);
  return read;
}

interface Asking {
  <T>(path: string, call: ReadingCall<T>): Promise<T>;
  (path: string, call: Call): Promise<void>;
}
interface Sending {
  <T>(path: string, sent: Sent, call: ReadingCall<T>): Promise<T>;
  (path: string, sent: Sent, call: Call): Promise<void>;
}

const asking = (method: RequestOptions['method']) =>
  ((path: string, call: Call) => ask(method, path, undefined, call)) as Asking;
const sending = (method: RequestOptions['method']) =>
  ((path: string, sent: Sent, call: Call) => ask(method, path, sent, call)) as Sending;

/** The core API. Every call has an end, and one that the server refuses for its session's sake ends that. */
export const api = {
  get: asking('GET'),
  delete: asking('DELETE'),
  post: sending('POST'),
  put: sending('PUT'),
  patch: sending('PATCH'),
};
