export interface TextStreamRequest {
  url: string;
  headers: Record<string, string>;
  body: string;
  signal: AbortSignal;
  /** Gets the text as it comes, with whole characters; "enough" ends the answer. */
  onText(piece: string): 'enough' | void;
}

/**
 * A POST whose answer is read as it comes. Returns its status and, unless it is a success, the whole text. Fails with
 * the platform's own error, or with an "AbortError" when the signal aborts.
 */
export type OpenTextStream = (
  request: TextStreamRequest,
) => Promise<{ status: number; refusal: string }>;
