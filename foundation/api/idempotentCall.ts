import { ApiError } from './apiError';
import { myId } from '@/foundation/session/perAccount';
import { randomHex } from '@/platform/device/random';

interface Open {
  by: string | undefined;
  of: string;
  key: string;
}

export const idempotencyHeaders = (key = ''): Record<string, string> | undefined =>
  key ? { 'Idempotency-Key': key } : undefined;

/** After these errors it is unknown whether the service has made the change. */
const UNCLEAR = ['offline', 'timeout', 'incomplete', 'serverFailed'];

/** Whether a call that failed is known to have changed nothing. */
export const hasAnswer = (error: unknown): boolean =>
  error instanceof ApiError && !UNCLEAR.includes(error.reason);

/**
 * Makes sure that a repeated request counts once. After a lost answer, the next call with the same `of` uses the same
 * idempotency key, by which the service recognises it.
 */
export function createIdempotentCall() {
  let open: Open | undefined;
  return async <T>(of: string, send: (key: string) => Promise<T>): Promise<T> => {
    const by = myId();
    const call = open?.of === of && open.by === by ? open : { by, of, key: randomHex(16) };
    open = call;
    try {
      const answer = await send(call.key);
      open = undefined;
      return answer;
    } catch (error) {
      if (hasAnswer(error)) open = undefined;
      throw error;
    }
  };
}
