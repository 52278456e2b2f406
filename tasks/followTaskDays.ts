import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { minute } from '@/foundation/time/present';

const HOUR_MS = 3_600_000;
/** A task day ends at midnight in Shanghai, in every time zone. */
const taskDayOf = (time: number) => Math.floor((time + 8 * HOUR_MS) / (24 * HOUR_MS));

/** Reads the Task Center again when its next day has begun, also where the device has slept with the page open. */
export function followTaskDays(): () => void {
  let day = taskDayOf(minute.get());
  return minute.subscribe(() => {
    const now = taskDayOf(minute.get());
    if (now !== day) void refreshTaskCenter();
    day = now;
  });
}
