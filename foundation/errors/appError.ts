import type { Phrase } from '@/foundation/i18n/texts';

/**
 * A failure of our own: a `reason` to decide by and, where it has one, a `text` for the user. `message` is
 * for logs alone; `errorText` makes the line for the screen.
 */
export class AppError<Reason extends string = string> extends Error {
  override name = 'AppError';
  constructor(
    readonly reason: Reason,
    readonly text?: Phrase,
    message: string = reason,
  ) {
    super(message);
  }
}
