import { timeZone } from '@/foundation/time/present';
import { clockDigits, dateDigits, twoDigits } from '@/foundation/time/timeFormat';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;

/** The number of a task day, which ends at midnight in Shanghai, in every time zone. */
export const taskDayOf = (time: number): number =>
  Math.floor((time + 8 * HOUR_MS) / (24 * HOUR_MS));

/** The time left in hours and minutes; undefined once it is over. */
export function formatTaskCenterCountdown(
  moment: string | null | undefined,
  now = Date.now(),
): string | undefined {
  const left = Date.parse(moment ?? '') - now;
  if (!(left > 0)) return undefined;
  const minutes = Math.ceil(left / MINUTE_MS);
  const hours = Math.floor(minutes / 60);
  return hours === 0 ? `${minutes}m` : `${hours}h ${minutes % 60}m`;
}

export function formatTaskCenterDateTime(
  moment: string | null | undefined,
  zone = timeZone.get(),
): string {
  if (!moment) return '--';
  const time = new Date(moment);
  if (Number.isNaN(time.getTime())) return moment;
  return `${dateDigits(time, zone)} ${clockDigits(time, zone)}`;
}

/** As 9:05. */
export const formatMinutesAndSeconds = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`;
