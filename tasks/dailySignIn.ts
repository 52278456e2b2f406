import { getApiBaseUrl } from '@/foundation/api/transport';
import { mergeUserCenterHeaders } from '@/foundation/api/headers';

const PATH = '/user-api/points/v2/signin';
const day = new Intl.DateTimeFormat('en-CA', { timeZone: 'Asia/Shanghai' });

/** Who has tried on which day; a failed try is not repeated before tomorrow. */
const tried = new Map<string, string>();

/** Claims the day's sign-in points. Never fails. */
export async function triggerUcDailySignIn(claim: {
  token: string;
  userId: string;
}): Promise<void> {
  const { token, userId } = claim;
  const today = day.format(new Date());
  if (!token.trim() || !userId.trim() || tried.get(userId) === today) return;
  tried.set(userId, today);
  try {
    const headers = { 'Content-Type': 'application/json', ...mergeUserCenterHeaders(PATH, token) };
    const response = await fetch(getApiBaseUrl() + PATH, { method: 'POST', headers, body: '{}' });
    if (!response.ok) throw new Error(`HTTP ${response.status}`);
  } catch (error) {
    console.warn('[UcDailySignIn] claim failed:', error);
  }
}
