import { expect, it } from 'vitest';
import { taskCenterKey } from '@/foundation/api/taskCenter/taskCalls';
import { queryClient } from '@/foundation/query/queryClient';
import { minute } from '@/foundation/time/present';
import { followTaskDays } from './followTaskDays';

it('reads the tasks again once midnight has passed in Shanghai', () => {
  minute.set(Date.UTC(2026, 11, 24, 15, 58));
  queryClient.setQueryData([taskCenterKey, 'home'], { earnedToday: 27 });
  const isStale = () => queryClient.getQueryState([taskCenterKey, 'home'])?.isInvalidated;
  const end = followTaskDays();
  minute.set(Date.UTC(2026, 11, 24, 15, 59));
  expect(isStale()).toBe(false);
  minute.set(Date.UTC(2026, 11, 25, 7));
  expect(isStale()).toBe(true);
  end();
});
