export interface ApiErrorDetails {
  errorCode?: string;
  userStatus?: string;
  appealToken?: string;
}

/**
 * The failure of a call to the core API. `code` is the HTTP status or the answer's own code;
 * 0 without an answer, -1 when the answer lacks what the call needs.
 */
export class ApiError extends Error {
  override name = 'ApiError';
  readonly errorCode?: string;
  readonly userStatus?: string;
  readonly appealToken?: string;

  constructor(
    readonly code: number,
    message: string,
    { errorCode, userStatus, appealToken }: ApiErrorDetails = {},
  ) {
    super(message);
    this.errorCode = errorCode;
    this.userStatus = userStatus;
    this.appealToken = appealToken;
  }
}
