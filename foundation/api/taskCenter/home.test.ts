import { expect, it } from 'vitest';
import { untilNextDeadline } from './home';

it('reads again when the next thing ends or opens', () => {
  const home = (newbieExpireTime: number, openableAt: string | null) =>
    untilNextDeadline({ newbie: { newbieExpireTime, openableAt } } as never);
  const soon = new Date(Date.now() + 120_000).toISOString();
  expect(home(Date.now() + 600_000, soon)).toBeLessThanOrEqual(120_250);
  expect(home(Date.now() + 30 * 24 * 3_600_000, null)).toBe(2_147_000_000);
  expect(home(1, '2020-01-01')).toBe(false);
});
