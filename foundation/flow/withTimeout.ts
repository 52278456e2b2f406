/** Timers that are set for longer run at once. */
export const LONGEST_TIMER_MS = 2_147_000_000;

export class TimeoutError extends Error {
  override name = 'TimeoutError';
}

/** Waits for `operation`, at most `milliseconds`; then fails with the given error, else a `TimeoutError`. */
export function withTimeout<T>(
  operation: Promise<T>,
  milliseconds: number,
  onTimeout: () => Error = () => new TimeoutError(`no answer within ${milliseconds} ms`),
): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(onTimeout()), milliseconds);
    operation.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

export function delay(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}
