import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { minute } from '@/foundation/time/present';
import { taskDayOf } from './parts/times';

/** Reads the Task Center again when its next day has begun, also where the device has slept with the page open. */
export function followTaskDays(): () => void {
  let day = taskDayOf(minute.get());
  return minute.subscribe(() => {
    const now = taskDayOf(minute.get());
    if (now !== day) void refreshTaskCenter();
    day = now;
  });
}
