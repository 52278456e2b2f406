import { expect, it } from 'vitest';
import { taskCenterKey } from '@/foundation/api/taskCenter/taskCalls';
import { queryClient } from '@/foundation/query/queryClient';
import { minute } from '@/foundation/time/present';
import { followTaskDays } from './followTaskDays';

it('reads the tasks again at midnight in Shanghai, and once more for phones that are early', () => {
  const at = (day: number, hour: number, minutes: number) =>
    minute.set(Date.UTC(2026, 11, day, hour, minutes));
  at(24, 15, 58);
  const end = followTaskDays();
  const isReadAgain = (...time: Parameters<typeof at>) => {
    queryClient.setQueryData([taskCenterKey, 'home'], { earnedToday: 27 });
    at(...time);
    return queryClient.getQueryState([taskCenterKey, 'home'])?.isInvalidated;
  };
  expect(isReadAgain(24, 15, 59)).toBe(false);
  expect(isReadAgain(24, 16, 0)).toBe(true);
  expect(isReadAgain(24, 16, 1)).toBe(true);
  expect(isReadAgain(24, 16, 2)).toBe(false);
  // The phone has slept.
  expect(isReadAgain(26, 7, 0)).toBe(true);
  end();
});
