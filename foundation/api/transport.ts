import { readAppConfig, DEVELOPMENT_WEB_HOST } from '@/foundation/config/appConfig';
import { notifyApiErrorMayForceLogout } from '@/foundation/session/forceLogout';
import { ApiError } from './apiError';
import { appJsonHeaders, mergeUserCenterHeaders, type Headers } from './headers';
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
}

export function getApiBaseUrl(): string {
  const base = readAppConfig().API_BASE_URL;
  return typeof base === 'string' && base ? base : DEVELOPMENT_WEB_HOST;
}

async function request(path: string, options: RequestOptions) {
  const { method = 'GET', headers = {}, body, form, signal } = options;
  const response = await fetch(getApiBaseUrl() + path, {
    method,
    headers: body ? { 'Content-Type': 'application/json', ...headers } : headers,
    body: form ?? (body && JSON.stringify(body)),
    signal,
  });
  return { status: response.status, text: await response.text() };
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
  if (!parsed && isOk) throw new ApiError(status, '服务器返回了无法识别的内容，请稍后重试');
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

/** The server's own words, else `fallback`. */
export function messageOf({ message }: UnknownRecord, fallback: string): string {
  if (typeof message === 'object') return readMessage({ message }).text ?? fallback;
  return message === undefined ? fallback : String(message);
}

/** The code with which an answer fails though its status is one of success. */
export function failingCode({ body }: Answer): number | undefined {
  const code = asNumber(body.code);
  return code === 0 ? undefined : code;
}

/** Gives `data` as it stands. */
export function dataOf(answer: Answer, fallback: string): unknown {
  const { status, isOk, body } = answer;
  if (isOk && failingCode(answer) === undefined) return body.data;
  throw new ApiError(asNumber(body.code) ?? status, messageOf(body, fallback));
}

/** Gives `data`, or the whole answer where it has none. */
export function resultOf(answer: Answer, fallback: string): UnknownRecord {
  const { status, isOk, body } = answer;
  const code = isOk ? failingCode(answer) : status;
  if (code !== undefined) throw new ApiError(code, messageOf(body, fallback));
  return payloadOf(answer);
}

/** The record under `data`, or the answer itself, for answers of which each call makes its own sense. */
export const payloadOf = ({ body }: Answer): UnknownRecord =>
  isRecord(body.data) ? body.data : body;

export function formatNetworkRequestError(path: string, failure: unknown): ApiError {
  const text = failure instanceof Error ? failure.message : String(failure ?? '');
  const isUnreachable =
    /network request failed|failed to fetch|fetch failed|timeout|timed out|enotfound|econnrefused/i;
  if (!isUnreachable.test(text)) return new ApiError(0, text || '网络请求失败');
  const address = getApiBaseUrl() + path;
  return new ApiError(0, `无法连接服务器（${address}）。请检查手机网络、关闭 VPN 或代理后重试。`);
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

/** Chat administration. */
export async function imRequest(token: string, path: string, options: AppRequest = {}) {
  const answer = await sendJson(path, { ...options, headers: appJsonHeaders(token) });
  return dataOf(answer, 'IM 请求失败');
}

/** Ends a request that takes too long; the limit covers reading the answer. */
export async function withinTime<T>(
  milliseconds: number,
  text: string,
  work: (signal: AbortSignal) => Promise<T>,
): Promise<T> {
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), milliseconds);
  try {
    return await work(limit.signal);
  } catch (error) {
    throw limit.signal.aborted ? new ApiError(0, text, { errorCode: 'TIMEOUT' }) : error;
  } finally {
    clearTimeout(timer);
  }
}

/** Live rooms and calls, where a late answer is no answer. */
export function liveKitCallRequest(token: string, path: string, options: AppRequest = {}) {
  return withinTime(LIVE_TIMEOUT_MS, 'request timeout', async (signal) => {
    const answer = await sendJson(path, { ...options, headers: appJsonHeaders(token), signal });
    return dataOf(answer, '通话请求失败');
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
  return dataOf(answer, '直播间密钥操作失败');
}
