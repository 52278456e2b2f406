import * as z from 'zod/mini';
import { keepPreviousData, queryOptions } from '@tanstack/react-query';
import { count, listOf } from '@/foundation/schemas/schemas';
import { LONGEST_TIMER_MS } from '@/foundation/flow/withTimeout';
import type { AppLocale } from '@/foundation/i18n/language';
import { api } from '@/foundation/api/client';
import { getDeviceFingerprint } from '@/foundation/api/fingerprint';
import { amount, readOptions, taskPath, taskCenterKey } from './taskCalls';
import { balance } from './points';
import { checkin } from './checkin';
import { newbie } from './newbie';

const home = z.object({
  balance: amount,
  todayEarnedPoints: count,
  lotteryChances: count,
  rewards: listOf(balance),
  checkin,
  newbie,
});
export type TaskCenterHome = z.infer<typeof home>;

const SETTLED_MS = 250;

/** How long until something ends or opens by itself; false where nothing will. */
export function untilNextDeadline(known: TaskCenterHome | undefined): number | false {
  if (!known) return false;
  const { newbieExpireTime, openableAt } = known.newbie;
  const coming = [newbieExpireTime, Date.parse(openableAt ?? '')].filter((one) => one > Date.now());
  if (coming.length === 0) return false;
  return Math.min(Math.min(...coming) - Date.now() + SETTLED_MS, LONGEST_TIMER_MS);
}

export const taskCenterHomeQuery = (locale: AppLocale) =>
  queryOptions({
    queryKey: [taskCenterKey, 'home', locale],
    queryFn: ({ signal }) =>
      api.get(taskPath('home'), {
        ...readOptions(home),
        failed: 'taskCenter.loadFailed',
        signal,
        query: { deviceFingerprint: getDeviceFingerprint() },
      }),
    refetchInterval: ({ state }) => untilNextDeadline(state.data),
    refetchOnWindowFocus: 'always',
    // Kept for the next opening, however long that takes.
    gcTime: Infinity,
    // The server sends texts in the user's language. After a change of language, the old ones show until the new ones
    // are loaded.
    placeholderData: keepPreviousData,
  });
