/*
 * Turns the server's check-in state into seven days to draw, beginning with today. First today's
 * number in the streak is found, then each later day counts one up and takes its points from the
 * tiers. Nothing here reads the device's clock: today's date comes with the input.
 */
import type { TaskCenterCheckinState } from '@/foundation/api/taskCenter/checkin';

/** The points for a day, by its number in the streak. */
const TASK_CENTER_CHECKIN_TIERS = [
  { start: 1, end: 3, points: 10 },
  { start: 4, end: 6, points: 15 },
  { start: 7, end: 9999, points: 20 },
] as const;
/**
 * Applies to a streak beyond the end of the last tier.
 */
const HIGHEST = 20;

function resolveCheckinPointsForStreak(day: number): number {
  // Written as a negation so that NaN is caught too; such days are worth 0.
  if (!(day >= 1) || !Number.isFinite(day)) return 0;
  // The tiers must stay in rising order, as the first one whose end is not passed wins: day 5 is
  // over 3 but not over 6, which gives 15.
  return TASK_CENTER_CHECKIN_TIERS.find(({ end }) => day <= end)?.points ?? HIGHEST;
}

export interface HomeCheckinWeekDay {
  /** 0 is today. */
  offset: number;
  /** The number in the streak, if no day is missed. */
  dayNumber: number;
  points: number;
  state: 'today_done' | 'today_todo' | 'future';
}

function dayBefore(day: string): string | undefined {
  // A date without a time is parsed as UTC and written back as UTC below, so the device's time
  // zone and summer time cannot shift the day: '2024-03-01' gives '2024-02-29'. Other formats give
  // undefined.
  const time = /^\d{4}-\d{2}-\d{2}$/.test(day.trim()) ? Date.parse(day.trim()) : NaN;
  return Number.isNaN(time)
    ? undefined
    : new Date(time - 24 * 3_600_000).toISOString().slice(0, 10);
}

type CheckinWeekInput = Pick<
  TaskCenterCheckinState,
  'streakDays' | 'checkedInToday' | 'today' | 'lastCheckinDate'
>;

function streakDayOfToday({
  streakDays,
  checkedInToday,
  today,
  lastCheckinDate,
}: CheckinWeekInput): number {
  // Once today is done, `streakDays` already includes it. A count of 0 is raised to 1, as a day
  // that is checked in is at least the first.
  if (checkedInToday) return Math.max(1, streakDays);
  // An unreadable `today` gives undefined, which equals no date, so the streak starts again at 1.
  const goesOn = !!lastCheckinDate && dayBefore(today) === lastCheckinDate;
  return goesOn ? streakDays + 1 : 1;
}

/** Today and the six days to come. */
export function buildHomeCheckinWeekDays(checkin: CheckinWeekInput): HomeCheckinWeekDay[] {
  const first = streakDayOfToday(checkin);
  const today = checkin.checkedInToday ? 'today_done' : 'today_todo';
  return Array.from({ length: 7 }, (_, offset) => ({
    offset,
    dayNumber: first + offset,
    points: resolveCheckinPointsForStreak(first + offset),
    state: offset === 0 ? today : 'future',
  }));
}
