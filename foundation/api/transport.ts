import { readAppConfig, DEVELOPMENT_WEB_HOST } from '@/foundation/config/appConfig';
import { notifyApiErrorMayForceLogout } from '@/foundation/session/forceLogout';
import type { Phrase } from '@/foundation/i18n/texts';
import { apiError, ApiError } from './apiError';
import { appHeaders, appJsonHeaders, mergeUserCenterHeaders, type Headers } from './headers';
import { isUnreachable } from '@/foundation/errors/errorReason';
import { asNumber, asRecord, isRecord, type UnknownRecord } from './records';
import { parseAuthDeniedResponse, readMessage } from './refusals';

const LIVE_TIMEOUT_MS = 20_000;

export interface Answer {
  status: number;
  isOk: boolean;
  body: UnknownRecord;
}

export interface RequestOptions {
  method?: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  headers?: Headers;
  /** Sent as JSON. */
  body?: object;
  form?: FormData;
  signal?: AbortSignal;
  /** Of a service beside the core API. */
  base?: string;
  /** Hears how many bytes of how many have gone. */
  onProgress?: (sent: number, total: number) => void;
}

export function getApiBaseUrl(): string {
  const base = readAppConfig().API_BASE_URL;
  return typeof base === 'string' && base ? base : DEVELOPMENT_WEB_HOST;
}

interface Request {
  method: string;
  headers: Headers;
  body?: string | FormData;
  signal?: AbortSignal;
}

async function request(path: string, options: RequestOptions) {
  const { method = 'GET', headers = {}, body, form, signal, onProgress } = options;
  const url = (options.base ?? getApiBaseUrl()) + path;
  const isJson = !form && method !== 'GET';
  const sent: Request = {
    method,
    headers: isJson ? { 'Content-Type': 'application/json', ...headers } : headers,
    body: form ?? (body && JSON.stringify(body)),
    signal,
  };
  if (onProgress) return requestWithProgress(url, sent, onProgress);
  const response = await fetch(url, sent);
  return { status: response.status, text: await response.text() };
}

/** `fetch` tells nothing of what is on its way; this older request does. */
function requestWithProgress(
  url: string,
  { method, headers, body, signal }: Request,
  onProgress: (sent: number, total: number) => void,
): Promise<{ status: number; text: string }> {
  return new Promise((resolve, reject) => {
    const asked = new XMLHttpRequest();
    asked.open(method, url);
    for (const [name, value] of Object.entries(headers)) asked.setRequestHeader(name, value);
    asked.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      if (lengthComputable) onProgress(loaded, total);
    };
    asked.onerror = () => reject(new TypeError('Network request failed'));
    asked.onabort = () => reject(new TypeError('Aborted'));
    asked.onload = () => resolve({ status: asked.status, text: asked.responseText });
    signal?.addEventListener('abort', () => asked.abort());
    asked.send(body);
  });
}

const isSuccess = (status: number) => status >= 200 && status < 300;

function parse(text: string): { body: UnknownRecord } | undefined {
  if (text === '') return { body: {} };
  try {
    return { body: asRecord(JSON.parse(text)) };
  } catch {
    return undefined;
  }
}

/** A page instead of an answer, such as a maintenance notice, is never a success. */
export function readAnswer({ status, text }: { status: number; text: string }): Answer {
  const parsed = parse(text);
  const isOk = isSuccess(status);
  if (!parsed && isOk) throw apiError(status, 'failure.unreadable');
  return { status, isOk, body: parsed?.body ?? {} };
}

export async function sendJson(path: string, options: RequestOptions = {}): Promise<Answer> {
  return readAnswer(await request(path, options));
}

/** For the user centre: an answer that can't be read fails with its own text. */
export async function sendText(path: string, options: RequestOptions): Promise<Answer> {
  const { status, text } = await request(path, options);
  const parsed = parse(text);
  if (!parsed) throw new ApiError(status, text);
  return { status, isOk: isSuccess(status), body: parsed.body };
}

function messageOf({ message }: UnknownRecord): string | undefined {
  if (typeof message === 'object') return readMessage({ message }).serverText;
  return message === undefined ? undefined : String(message);
}

/** A failure with the server's own words, else with those of the call. */
export function failureOf(
  code: number,
  body: UnknownRecord,
  text: Phrase,
  serverText = messageOf(body),
): ApiError {
  return serverText === undefined
    ? apiError(code, text)
    : new ApiError(code, serverText, { text, serverText });
}

export interface Refusal {
  code: number;
  /** What says why. */
  body: UnknownRecord;
}

/** Why an answer is no success: by its status, its own code, or that of the chat service behind it. */
export function refusalIn(answer: Answer): Refusal | undefined {
  const { status, isOk, body } = answer;
  if (!isOk) return { code: status, body };
  const code = asNumber(body.code);
  if (code) return { code, body };
  const { ErrorCode, ErrorInfo } = payloadOf(answer);
  const chatCode = asNumber(ErrorCode);
  return chatCode ? { code: chatCode, body: { message: ErrorInfo } } : undefined;
}

/** The code with which an answer fails though its status is one of success. */
export function failingCode({ body }: Answer): number | undefined {
  const code = asNumber(body.code);
  return code === 0 ? undefined : code;
}

/** Gives `data` as it stands. */
export function dataOf(answer: Answer, failed: Phrase): unknown {
  const { status, isOk, body } = answer;
  if (isOk && failingCode(answer) === undefined) return body.data;
  throw failureOf(asNumber(body.code) ?? status, body, failed);
}

/** Gives `data`, or the whole answer where it has none. */
export function resultOf(answer: Answer, failed: Phrase): UnknownRecord {
  const { status, isOk, body } = answer;
  const code = isOk ? failingCode(answer) : status;
  if (code !== undefined) throw failureOf(code, body, failed);
  return payloadOf(answer);
}

/** The record under `data`, or the answer itself, for answers of which each call makes its own sense. */
export const payloadOf = ({ body }: Answer): UnknownRecord =>
  isRecord(body.data) ? body.data : body;

export function formatNetworkRequestError(path: string, failure: unknown): ApiError {
  const text = failure instanceof Error ? failure.message : String(failure ?? '');
  if (!isUnreachable(text)) {
    return text
      ? new ApiError(0, text, { text: 'failure.network' })
      : apiError(0, 'failure.network');
  }
  const address = getApiBaseUrl() + path;
  return apiError(0, (t) => t('failure.unreachable', { address }));
}

/** What the server said, in the app's words. */
export function refusalOf({ status, body }: Answer): ApiError {
  const { message, ...details } = parseAuthDeniedResponse(body, status);
  return new ApiError(status, message, details);
}

/** Fails with what the server said, and lets the session end when that is what it means. */
export function refuseUserCentre(answer: Answer, token?: string | null): never {
  const error = refusalOf(answer);
  notifyApiErrorMayForceLogout(error, token);
  throw error;
}

/** Sign-in calls read the whole answer: its members stand beside each other, not under `data`. */
export async function postUserCenterJson(
  path: string,
  body: object,
  token?: string | null,
): Promise<UnknownRecord> {
  const headers = mergeUserCenterHeaders(path, token);
  const answer = await sendText(path, { method: 'POST', headers, body }).catch((error: unknown) => {
    throw error instanceof ApiError ? error : formatNetworkRequestError(path, error);
  });
  return answer.isOk ? answer.body : refuseUserCentre(answer, token);
}

type AppRequest = Pick<RequestOptions, 'method' | 'body'>;

/** For most paths of the app; `failed` is said where the server has no words of its own. */
export async function appRequest(
  token: string,
  path: string,
  failed: Phrase,
  options: AppRequest = {},
): Promise<UnknownRecord> {
  const headers = options.method ? appJsonHeaders(token) : appHeaders(token);
  return resultOf(await sendJson(path, { ...options, headers }), failed);
}

/** Chat administration. */
export async function imRequest(token: string, path: string, options: AppRequest = {}) {
  const answer = await sendJson(path, { ...options, headers: appJsonHeaders(token) });
  return dataOf(answer, 'failure.im');
}

/** Ends a request that takes too long, or that nobody waits for any more; the limit covers reading the answer. */
export async function withinTime<T>(
  milliseconds: number,
  text: string,
  work: (signal: AbortSignal) => Promise<T>,
  signal?: AbortSignal,
): Promise<T> {
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), milliseconds);
  const abandon = () => limit.abort();
  signal?.addEventListener('abort', abandon);
  if (signal?.aborted) abandon();
  try {
    return await work(limit.signal);
  } catch (error) {
    const isTooLate = limit.signal.aborted && !signal?.aborted;
    throw isTooLate ? new ApiError(0, text, { errorCode: 'TIMEOUT' }) : error;
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', abandon);
  }
}

/** Live rooms and calls, where a late answer is no answer. */
export function liveKitCallRequest(token: string, path: string, options: AppRequest = {}) {
  return withinTime(LIVE_TIMEOUT_MS, 'request timeout', async (signal) => {
    const answer = await sendJson(path, { ...options, headers: appJsonHeaders(token), signal });
    return dataOf(answer, 'failure.call');
  });
}

export async function liveAccessRequest(
  token: string,
  roomId: string,
  suffix: '' | '/verify',
  options: AppRequest = {},
) {
  const path = `/api/live/rooms/${encodeURIComponent(roomId)}/access${suffix}`;
  const answer = await sendJson(path, { ...options, headers: appJsonHeaders(token) });
  return dataOf(answer, 'failure.liveAccess');
}
