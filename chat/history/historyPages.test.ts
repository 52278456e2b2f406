import { expect, it } from 'vitest';
import { createHistoryPageController, isScreenFilled } from './historyPages';

it('asks once for each place, and again only when nothing came', () => {
  let now = 0;
  const pages = createHistoryPageController({ now: () => now });
  const ask = (place: string) => pages.tryBegin(place);
  expect([ask(''), ask('9'), ask('9'), ask('5')]).toEqual([false, true, false, false]);
  pages.complete({ advanced: true });
  expect([ask('9'), ask('5')]).toEqual([false, true]);

  pages.complete({ advanced: false });
  now = 1400;
  expect([ask('5'), pages.getRetryDelay('5')]).toEqual([false, 100]);
  now = 1500;
  expect([pages.getRetryDelay('5'), ask('5')]).toEqual([0, true]);
});

it.each([
  [624, 600, false],
  [625, 600, true],
  [900, 0, false],
])('content of %i in a screen of %i fills it: %s', (content, viewport, isFilled) => {
  expect(isScreenFilled(content, viewport)).toBe(isFilled);
});
