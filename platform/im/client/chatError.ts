/** A refusal by the chat service, or a failure on the way to it. */
export class ChatError extends Error {
  override name = 'ChatError';
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message);
  }
}
