import {
  ACCOUNT_STATUS_DENIED_ERROR_CODES,
  ApiError,
  DENIED_STATUSES,
  type ApiErrorDetails,
} from './apiError';
import { asFilledText, asRecord, asText, isRecord, type UnknownRecord } from './records';

const ACCOUNT_STATUS_DENIED_MESSAGE = '您的账号状态异常，请联系客服处理。';
const SESSION_EXPIRED_MESSAGE = '登录已失效，请重新登录后再试';

const DENIED_WORDS = /账号状态异常|账号已停用|账号已被暂停|账号已注销|账号不可用|account status/i;
const EXPIRED_WORDS =
  /^(unauthorized|401)$|^http\s*401\b|invalid or expired token|jwt expired|token expired|token is expired|登录已失效|请重新登录/;

/** Why the server refuses an account, with the text for the user. */
export interface AccountDenialInfo extends ApiErrorDetails {
  message: string;
}

export function isDenied(errorCode?: string, userStatus?: string, message = ''): boolean {
  return (
    ACCOUNT_STATUS_DENIED_ERROR_CODES.includes(errorCode ?? '') ||
    DENIED_STATUSES.includes(userStatus ?? '') ||
    DENIED_WORDS.test(message)
  );
}

export function isAuthSessionExpiredMessage(text: string | null | undefined): boolean {
  const said = (text ?? '').trim().toLowerCase();
  return !/账号状态异常|account status/.test(said) && EXPIRED_WORDS.test(said);
}

export function isAccountStatusDeniedError(error: unknown): boolean {
  if (error instanceof ApiError) return error.reason === 'accountDenied';
  if (typeof error !== 'object' || error === null) return false;
  const { errorCode, userStatus, message } = error as Record<string, unknown>;
  return isDenied(asText(errorCode), asText(userStatus), asText(message));
}

export function isAuthSessionExpiredError(error: unknown): boolean {
  if (error instanceof ApiError) return error.reason === 'signedOut';
  if (isAccountStatusDeniedError(error)) return false;
  if (typeof error === 'string') return isAuthSessionExpiredMessage(error);
  return error instanceof Error && isAuthSessionExpiredMessage(error.message);
}

export function readAccountAppealToken(error: unknown): string | undefined {
  if (typeof error !== 'object' || error === null || !('appealToken' in error)) return undefined;
  return asText(error.appealToken);
}

/** The server's words come as a text, a list of texts, or a record of their own. */
function readMessage(
  body: UnknownRecord,
): Pick<ApiErrorDetails, 'errorCode' | 'userStatus' | 'serverText'> {
  const { message, error } = body;
  if (Array.isArray(message)) {
    const texts = message.filter((part): part is string => typeof part === 'string');
    return { serverText: texts.join('; ') || asFilledText(error) };
  }
  if (isRecord(message)) {
    return {
      serverText: asFilledText(message.message) ?? asFilledText(error),
      errorCode: asText(message.errorCode),
      userStatus: asText(message.userStatus),
    };
  }
  return { serverText: asFilledText(message) ?? asFilledText(error) };
}

export function parseAuthDeniedResponse(body: UnknownRecord, status: number): AccountDenialInfo {
  const said = readMessage(body);
  const errorCode = asText(body.errorCode) ?? said.errorCode;
  const userStatus = asText(body.userStatus) ?? said.userStatus;
  const appealToken = asText(body.appealToken) ?? asText(asRecord(body.data).appealToken);
  const words = said.serverText ?? `HTTP ${status}`;
  const known = { errorCode, userStatus, appealToken, serverText: said.serverText };
  if (isDenied(errorCode, userStatus, words)) {
    return { ...known, message: ACCOUNT_STATUS_DENIED_MESSAGE, reason: 'accountDenied' };
  }
  const isOurSetting = /APPLE_CLIENT_ID.*not configured/i.test(words);
  if (status === 401 ? !isOurSetting : isAuthSessionExpiredMessage(words)) {
    return { ...known, message: SESSION_EXPIRED_MESSAGE, reason: 'signedOut' };
  }
  return { ...known, message: words };
}
