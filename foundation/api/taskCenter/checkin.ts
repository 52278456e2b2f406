/*
 * Reads and posts the daily check-in, finds a missed day to make up for, and switches the
 * multiplier. Only the check-in state is a cached query; the calendar and the multiplier are
 * fetched anew at each call. The posts leave the cache alone.
 */
import * as z from 'zod/mini';
import { queryOptions } from '@tanstack/react-query';
import { count, flag, listOf, maybeText, text } from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import { readOptions, taskPath, taskCenterKey, TASKS_FAILED, TASKS_LIMIT_MS } from './taskCalls';

export const checkin = z.object({
  /** The server's day, as 2026-03-01. */
  today: text,
  checkedInToday: flag,
  streakDays: count,
  lastCheckinDate: maybeText,
  todayPoints: count,
});
export type TaskCenterCheckinState = z.infer<typeof checkin>;

export const taskCenterCheckinQuery = () =>
  queryOptions({
    queryKey: [taskCenterKey, 'checkin'],
    queryFn: ({ signal }) => api.get(taskPath('checkin'), { ...readOptions(checkin), signal }),
  });

export const postTaskCenterCheckin = () =>
  api.post(
    taskPath('checkin'),
    {},
    readOptions(z.object({ alreadyCheckedIn: flag, multiplierApplied: flag })),
  );

const calendar = z.object({
  month: text,
  days: listOf(z.object({ date: text, canMakeup: flag })),
});

const getTaskCenterCheckinCalendar = (month?: string) =>
  api.get(taskPath('checkin/calendar'), { ...readOptions(calendar), query: { month } });

/**
 * Months count from 0 in Date.UTC, hence the 2: "2026-03" gives "2026-02", and "2026-01" rolls
 * back to "2025-12". UTC on both sides keeps the time zone out.
 */
function monthBefore(month: string): string {
  const [year = 0, number = 0] = month.split('-').map(Number);
  return new Date(Date.UTC(year, number - 2, 1)).toISOString().slice(0, 7);
}

/** The last missed day that a card can make up for, of this month and the one before. */
export async function getTaskCenterLatestMakeupDate(): Promise<string | undefined> {
  // Text order equals date order only for dates written year first, like 2026-03-01.
  const latestOf = ({ days }: z.infer<typeof calendar>) =>
    days
      .flatMap(({ date, canMakeup }) => (canMakeup ? [date] : []))
      .sort()
      .at(-1);
  // Has to come first: its `month` says where to count back from, and a day found here saves the
  // second request.
  const current = await getTaskCenterCheckinCalendar();
  return (
    latestOf(current) ?? latestOf(await getTaskCenterCheckinCalendar(monthBefore(current.month)))
  );
}

export const postTaskCenterMakeup = (date: string) =>
  api.post(taskPath('checkin/makeup'), { date }, { failed: TASKS_FAILED, limitMs: TASKS_LIMIT_MS });

const multiplier = z.object({ enabled: flag, multiplier: count });
export const getTaskCenterMultiplier = () =>
  api.get(taskPath('checkin/multiplier'), readOptions(multiplier));
export const setTaskCenterMultiplier = (enabled: boolean) =>
  api.post(taskPath('checkin/multiplier'), { enabled }, readOptions(multiplier));
