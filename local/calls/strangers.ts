import type { LocalContext } from '@/local/service';
import type { CallRecords } from './records';

const HOUR_MS = 3_600_000;
/** How long a stranger can't call again after they were declined, or not answered. */
const AGAIN_AFTER = { declined: 24 * HOUR_MS, missed: 5 * 60_000 };
/** Unanswered calls from all strangers together, in an hour. */
const MOST_RINGS = 5;

/** Limits calls from strangers, since anybody can add somebody as a friend and make their phone ring. */
export function createStrangerLimit({ im }: Pick<LocalContext, 'im'>, calls: CallRecords) {
  const isStranger = (user: string, other: string) =>
    !im.people.hasChosen(user, other) && !calls.hasTalkedTo(user, other);

  return function mayCall(caller: string, callee: string, isBusy: boolean): boolean {
    if (!isStranger(callee, caller)) return true;
    const now = Date.now();
    // A call to somebody busy is over as it begins: it doesn't ring, and keeps its caller from no later one. But each
    // leaves a message.
    const rung = calls
      .unansweredBy(callee, now - AGAIN_AFTER.declined)
      .filter(({ startedAt, endedAt }) => isBusy || endedAt !== startedAt);
    const isTooSoon = rung.some(
      ({ caller: before, status, startedAt }) =>
        before === caller &&
        startedAt > now - AGAIN_AFTER[status === 'rejected' ? 'declined' : 'missed'],
    );
    if (isTooSoon) return false;
    const ofStrangers = rung.filter(
      (call) => call.startedAt > now - HOUR_MS && isStranger(callee, call.caller),
    );
    return ofStrangers.length < MOST_RINGS;
  };
}
