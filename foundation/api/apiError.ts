import { AppError } from '@/foundation/errors/appError';
import { phraseText, type Phrase } from '@/foundation/i18n/texts';

export const ACCOUNT_STATUS_DENIED_ERROR_CODES = [
  'USER_INACTIVE',
  'USER_SUSPENDED',
  'USER_DELETED',
  'USER_UNAVAILABLE',
];
export const DENIED_STATUSES = ['inactive', 'suspended', 'deleted'];

export type ApiFailure =
  /** No answer came. */
  | 'offline'
  | 'timeout'
  /** The answer lacks a field that the call needs. */
  | 'incomplete'
  | 'signedOut'
  | 'accountDenied'
  | 'notFound'
  | 'tooOften'
  | 'serverFailed'
  | 'refused';

export interface ApiErrorDetails {
  errorCode?: string;
  userStatus?: string;
  appealToken?: string;
  /** Where the answer says more than its code. */
  reason?: ApiFailure;
  /** The app’s own text for it. */
  text?: Phrase;
  /** The server’s text for it, in the language that the call asked for. */
  serverText?: string;
}

function reasonOf(code: number, { errorCode = '', userStatus = '' }: ApiErrorDetails): ApiFailure {
  if (errorCode === 'TIMEOUT') return 'timeout';
  if (ACCOUNT_STATUS_DENIED_ERROR_CODES.includes(errorCode)) return 'accountDenied';
  if (DENIED_STATUSES.includes(userStatus)) return 'accountDenied';
  if (code >= 500 && code < 600) return 'serverFailed';
  const known: Partial<Record<number, ApiFailure>> = {
    0: 'offline',
    [-1]: 'incomplete',
    401: 'signedOut',
    404: 'notFound',
    408: 'timeout',
    429: 'tooOften',
  };
  return known[code] ?? 'refused';
}

/**
 * The failure of a call to the core API. `code` is the HTTP status or the answer's own code;
 * 0 without an answer, -1 when the answer lacks what the call needs.
 */
export class ApiError extends AppError<ApiFailure> {
  override name = 'ApiError';
  readonly errorCode?: string;
  readonly userStatus?: string;
  readonly appealToken?: string;
  readonly serverText?: string;

  constructor(
    readonly code: number,
    message: string,
    details: ApiErrorDetails = {},
  ) {
    super(details.reason ?? reasonOf(code, details), details.text, message);
    this.errorCode = details.errorCode;
    this.userStatus = details.userStatus;
    this.appealToken = details.appealToken;
    this.serverText = details.serverText;
  }
}

/** A failure in the app's own words; its `message` is their Chinese form, as the services have it. */
export const apiError = (code: number, text: Phrase, details: ApiErrorDetails = {}): ApiError =>
  new ApiError(code, phraseText(text, 'zh'), { ...details, text });
