/**
 * What a client and a service say to each other over a line: JSON, a frame a message. What carries no `id`
 * is told unasked.
 */
export interface QuestionFrame {
  id: number;
  call: string;
  request?: unknown;
  /** Of a change: asked again with the same one, the service gives the first answer and changes nothing more. */
  key?: string;
}
export type AnswerFrame =
  { id: number; result: unknown } | { id: number; code: number; message: string };

/** What every service says to a new line, beside what is its own. */
export interface Welcome {
  /** Of changes: a service that doesn't say so would make one again that is asked again. */
  keepsKeys?: boolean;
}

/** Whatever else a service refuses has a code of its own. */
export const LINE_CODE = {
  /** The line broke behind a change, and this service would make it again. */
  unconfirmed: -3,
  /** No answer in time. */
  offline: -2,
  sessionEnded: -1,
  /** The service itself has failed; it may work the next time. */
  failed: 10001,
  notUnderstood: 10004,
  notSignedIn: 70001,
} as const;
