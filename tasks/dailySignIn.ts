import { api } from '@/foundation/api/client';
import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { singleFlight } from '@/foundation/flow/singleFlight';
import { taskDayOf } from './parts/times';

/** Nobody waits longer for their points. */
const SIGN_IN_TIMEOUT_MS = 5_000;

/** By user, the last day whose points were claimed. */
const lastClaims = new Map<string, number>();
/** The same for the tries at a sign-in. */
const lastAttempts = new Map<string, number>();

/** Claims the signed-in user's points for today, if that hasn't worked yet. Never fails. */
export const postUcDailySignIn = singleFlight(
  async (userId: string): Promise<void> => {
    const today = taskDayOf(Date.now());
    if (lastClaims.get(userId) === today) return;
    const options = { failed: 'failure.request', limitMs: SIGN_IN_TIMEOUT_MS } as const;
    try {
      await api.post('/user-api/points/v2/signin', {}, options);
      lastClaims.set(userId, today);
      await refreshTaskCenter();
    } catch (error) {
      console.warn('[UcDailySignIn] claim failed:', error);
    }
  },
  (userId) => userId,
);

/** Claims them at a sign-in, with one try a day. */
export async function triggerUcDailySignIn(userId: string): Promise<void> {
  const today = taskDayOf(Date.now());
  if (!userId.trim() || lastAttempts.get(userId) === today) return;
  lastAttempts.set(userId, today);
  await postUcDailySignIn(userId);
}
