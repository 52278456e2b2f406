import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApiError, apiError } from './apiError';
import { confirmedChange } from './confirmedChange';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const lost = new ApiError(0, 'Failed to fetch');
const badGateway = new ApiError(502, 'Bad Gateway');
const unreadable = apiError(200, 'failure.unreadable', { reason: 'incomplete' });
const refused = new ApiError(409, 'taken');

it.each<[string, Error, looks: (string | undefined | Error)[], outcome: string | object]>([
  ['done, though the line broke', lost, ['done'], 'done'],
  ['done, though a proxy says otherwise', badGateway, ['done'], 'done'],
  ['done, though a page came for an answer', unreadable, ['done'], 'done'],
  ['done a moment later', lost, [undefined, 'done'], 'done'],
  ['found when the line is back', lost, [lost, lost, 'done'], 'done'],
  ['not done', badGateway, [undefined, lost, undefined], badGateway],
  ['nobody can say', lost, [lost, badGateway, lost], { reason: 'unconfirmed' }],
  ['nobody answers', lost, ['silence', 'silence', 'silence'], { reason: 'unconfirmed' }],
  ['refused, and nobody is asked', refused, [], refused],
])('%s', async (_name, failure, looks, outcome) => {
  const left = [...looks];
  const ended = confirmedChange(
    () => Promise.reject(failure),
    async () => {
      const found = left.shift();
      if (found instanceof Error) throw found;
      if (found === 'silence') await new Promise(() => undefined);
      return found;
    },
  ).catch((error: unknown) => error);
  await vi.runAllTimersAsync();
  if (typeof outcome === 'string') expect(await ended).toBe(outcome);
  else expect(await ended).toMatchObject(outcome);
  expect(left).toEqual([]);
});
