import { expect, it } from 'vitest';
import { ApiError } from './apiError';
import { createIdempotentCall } from './idempotentCall';

it('a press without an answer goes on with its key, every other begins anew', async () => {
  const press = createIdempotentCall();
  const keys: string[] = [];
  const answers: (Error | string)[] = [
    new ApiError(0, 'offline'),
    'done',
    new ApiError(400, 'refused'),
    'done',
  ];
  for (const answer of answers) {
    await press('60', async (key) => {
      keys.push(key);
      if (answer instanceof Error) throw answer;
      return answer;
    }).catch(() => undefined);
  }
  const [lost, again, refused, last] = keys;
  expect(again).toBe(lost);
  expect(new Set([again, refused, last]).size).toBe(3);
});
