import { api } from '@/foundation/api/client';

/** Nobody waits longer for a few points. */
const LONGEST_MS = 5_000;
const day = new Intl.DateTimeFormat('en-CA', { timeZone: 'Asia/Shanghai' });

/** Who has tried on which day; a failed try is repeated at the next start. */
const tried = new Map<string, string>();

/** Claims the day's sign-in points of whoever is signed in. Never fails. */
export async function triggerUcDailySignIn(userId: string): Promise<void> {
  const today = day.format(new Date());
  if (!userId.trim() || tried.get(userId) === today) return;
  tried.set(userId, today);
  await api
    .post('/user-api/points/v2/signin', {}, { failed: 'failure.request', limitMs: LONGEST_MS })
    .catch((error: unknown) => console.warn('[UcDailySignIn] claim failed:', error));
}
