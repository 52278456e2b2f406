interface Details {
  /** The number that the app reads; the HTTP status unless the service has numbers of its own. */
  code?: number;
  errorCode?: string;
  userStatus?: string;
  appealToken?: string;
}

/** English, and Chinese where people see it. */
type Words = string | readonly [english: string, chinese: string];

/** An answer that is no success: an HTTP status and words for the user. */
export class Refusal extends Error {
  override name = 'Refusal';
  private readonly chinese: string;
  constructor(
    readonly status: number,
    words: Words,
    readonly details: Details = {},
  ) {
    const [english, chinese = english] = typeof words === 'string' ? [words] : words;
    super(english);
    this.chinese = chinese;
  }

  wordsIn(language: unknown): string {
    return language === 'zh' ? this.chinese : this.message;
  }
}

/** A successful answer of the core API. */
export const ok = (data: unknown) => ({ code: 0, message: 'ok', data });
