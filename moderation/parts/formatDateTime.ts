import { timeZone } from '@/foundation/time/present';
import { clockDigits, dateDigits } from '@/foundation/time/timeFormat';

/** Month, day and time in this phone's time zone, such as "10-17 10:20"; "" for an invalid time. */
export function formatDateTime(time: string | undefined, zone = timeZone.get()): string {
  const at = new Date(time || NaN);
  if (Number.isNaN(at.getTime())) return '';
  return `${dateDigits(at, zone).split('-').slice(1).join('-')} ${clockDigits(at, zone)}`;
}
