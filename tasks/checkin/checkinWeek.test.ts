/*
 * Checks the number, points and state of the days for a finished, a continued, a broken and an
 * empty streak.
 */
import { expect, it } from 'vitest';
import { buildHomeCheckinWeekDays } from './checkinWeek';

/**
 * 2024 is a leap year, so the day before is 29 February: the second row goes on to day 4, while
 * the third, last checked in on the 28th, starts again.
 */
const today = '2024-03-01';
it.each([
  [{ streakDays: 6, checkedInToday: true, lastCheckinDate: today }, 6, [15, 20, 20], 'today_done'],
  [
    { streakDays: 3, checkedInToday: false, lastCheckinDate: '2024-02-29' },
    4,
    [15, 15, 15, 20],
    'today_todo',
  ],
  [
    { streakDays: 3, checkedInToday: false, lastCheckinDate: '2024-02-28' },
    1,
    [10, 10, 10, 15],
    'today_todo',
  ],
  [{ streakDays: 0, checkedInToday: true, lastCheckinDate: null }, 1, [10], 'today_done'],
])('the week of %j begins with day %i', (given, first, points, state) => {
  const week = buildHomeCheckinWeekDays({ ...given, today });
  expect(week[0]).toMatchObject({ dayNumber: first, state });
  expect(week.slice(0, points.length).map((day) => day.points)).toEqual(points);
  expect(week).toHaveLength(7);
});
