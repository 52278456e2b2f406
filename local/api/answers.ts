interface Details {
  /** The number that the app reads; the HTTP status unless the service has numbers of its own. */
  code?: number;
  errorCode?: string;
  userStatus?: string;
  appealToken?: string;
}

/** An answer that is no success: an HTTP status and words for the user. */
export class Refusal extends Error {
  override name = 'Refusal';
  constructor(
    readonly status: number,
    message: string,
    readonly details: Details = {},
  ) {
    super(message);
  }
}

/** What the core API says when all went well. */
export const ok = (data: unknown) => ({ code: 0, message: 'ok', data });
