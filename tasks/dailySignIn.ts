import { api } from '@/foundation/api/client';
import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { taskDayOf } from './parts/times';

/** A sign-in doesn't wait longer for its points. */
const SIGN_IN_TIMEOUT_MS = 5_000;

/** The last day of a try, by user; a failed one is repeated at the next start. */
const lastAttempts = new Map<string, number>();

/** Claims the signed-in user's points for today. Never fails. */
export async function triggerUcDailySignIn(userId: string): Promise<void> {
  const today = taskDayOf(Date.now());
  if (!userId.trim() || lastAttempts.get(userId) === today) return;
  lastAttempts.set(userId, today);
  await api
    .post(
      '/user-api/points/v2/signin',
      {},
      { failed: 'failure.request', limitMs: SIGN_IN_TIMEOUT_MS },
    )
    .then(refreshTaskCenter)
    .catch((error: unknown) => console.warn('[UcDailySignIn] claim failed:', error));
}
