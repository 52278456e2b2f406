export interface TextStreamRequest {
  url: string;
  headers: Record<string, string>;
  body: string;
  signal: AbortSignal;
  /** Gets the text as it comes, with whole characters; "enough" ends the answer. */
  onText(piece: string): 'enough' | void;
}

/**
 * A POST whose answer is read while it grows. Gives its status, and the whole text of one that is no
 * success. Fails with the platform's own error, and with an "AbortError" when the signal says so.
 */
export type OpenTextStream = (
  request: TextStreamRequest,
) => Promise<{ status: number; refusal: string }>;
