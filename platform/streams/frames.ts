/** The messages between a client and a service: JSON, one per frame. Those without an `id` are events. */
export interface QuestionFrame {
  id: number;
  call: string;
  request?: unknown;
  /** The idempotency key of a change: repeated with the same key, it gets the first answer and changes nothing more. */
  key?: string;
}
export type AnswerFrame =
  { id: number; result: unknown } | { id: number; code: number; message: string };

/** The first answer of every service on a new connection, beside its own fields. */
export interface Welcome {
  /** Whether the service knows the keys of changes; others would make a repeated change twice. */
  keepsKeys?: boolean;
}

/** The codes shared by all services; each has its own for other refusals. */
export const LINE_CODE = {
  /** The connection broke after a change was sent, and this service would make it again. */
  unconfirmed: -3,
  /** No answer in time. */
  offline: -2,
  sessionEnded: -1,
  /** The service has failed; another try may work. */
  failed: 10001,
  notUnderstood: 10004,
  notSignedIn: 70001,
} as const;
