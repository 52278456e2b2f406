import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { minute } from '@/foundation/time/present';
import { taskDayOf } from './parts/times';

const MINUTE_MS = 60_000;

/**
 * Reads the Task Center again when its next day has begun, also where the device has slept with the page open. And once
 * more a minute later: many phones are a moment ahead of the service.
 */
export function followTaskDays(): () => void {
  let before = minute.get();
  return minute.subscribe(() => {
    const now = minute.get();
    if (taskDayOf(now) !== taskDayOf(before - MINUTE_MS)) void refreshTaskCenter();
    before = now;
  });
}
