import { api } from '@/foundation/api/client';
import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';

/** Nobody waits longer for a few points. */
const SIGN_IN_TIMEOUT_MS = 5_000;
const shanghaiDate = new Intl.DateTimeFormat('en-CA', { timeZone: 'Asia/Shanghai' });

/** Who has tried on which day; a failed try is repeated at the next start. */
const lastAttempts = new Map<string, string>();

/** Claims the day's sign-in points of whoever is signed in. Never fails. */
export async function triggerUcDailySignIn(userId: string): Promise<void> {
  const today = shanghaiDate.format(new Date());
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
