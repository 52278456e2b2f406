/*
 * Checks when the home query is due again, and which failures pullTaskCenter passes on to whoever
 * pulled the page.
 */
import { QueryObserver } from '@tanstack/react-query';
import { expect, it } from 'vitest';
import { apiError } from '@/foundation/api/apiError';
import { queryClient } from '@/foundation/query/queryClient';
import { untilNextDeadline } from './home';
import { pullTaskCenter, taskCenterKey } from './taskCalls';

it('reads again when the next thing ends or opens', () => {
  const home = (newbieExpireTime: number, openableAt: string | null) =>
    untilNextDeadline({ newbie: { newbieExpireTime, openableAt } } as never);
  const soon = new Date(Date.now() + 120_000).toISOString();
  // 120,000 ms plus 250; an upper bound, since the clock runs on between the calls.
  expect(home(Date.now() + 600_000, soon)).toBeLessThanOrEqual(120_250);
  // Thirty days are 2,592,000,000 ms, more than the cap.
  expect(home(Date.now() + 30 * 24 * 3_600_000, null)).toBe(2_147_000_000);
  // Both times are past, so no timer is due.
  expect(home(1, '2020-01-01')).toBe(false);
});

it('reads all that is on screen, and fails for a page only where something of its own does', async () => {
  const asked: string[] = [];
  const shown = (name: string, fails: boolean) => {
    const queryFn = async () => {
      asked.push(name);
      if (fails) throw apiError(500, 'failure.request');
      return name;
    };
    const query = { queryKey: [taskCenterKey, name], queryFn };
    // The subscription keeps the query active, as a mounted page would; `leave` ends it.
    return { ...query, leave: new QueryObserver(queryClient, query).subscribe(() => undefined) };
  };
  const [points, daily] = [shown('points', false), shown('daily', true)];
  // Resolves although "daily" fails, because only "points" was named as the page's own.
  await pullTaskCenter(points);
  expect(asked).toContain('daily');
  await expect(pullTaskCenter(points, daily)).rejects.toMatchObject({ code: 500 });
  for (const { leave } of [points, daily]) leave();
  queryClient.clear();
});
