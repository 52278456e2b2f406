/*
 * Reads and changes the task center over the API: check-ins, cards, newbie tasks, invites, points
 * and the lottery. Zod schemas describe the answers, and the exported types are inferred from
 * them, so both change together. The query functions build React Query options whose keys all
 * start with TASKS, which lets refreshTaskCenter and pullTaskCenter reach them in one go. The
 * posting functions touch no cache, so the screen follows a post only once the queries are read
 * again.
 */
import { keepPreviousData, queryOptions } from '@tanstack/react-query';
import * as z from 'zod/mini';
import type { AppLocale } from '@/foundation/i18n/language';
import { queryClient } from '@/foundation/query/queryClient';
import {
  count,
  flag,
  id,
  listOf,
  made,
  maybeNumber,
  maybeText,
  text,
  type Schema,
} from '@/foundation/schemas/schemas';
import { api } from './client';
import { ensureDeviceFingerprint, getDeviceFingerprint } from './fingerprint';

const FAILED = 'assets.loadFailed';
const LIMIT_MS = 15_000;
/**
 * Callers spread this first, so that a key written after it, such as a `failed` of their own,
 * wins.
 */
const from = <T>(read: Schema<T>) => ({ read, failed: FAILED, limitMs: LIMIT_MS }) as const;
const at = (path: string) => `/api/task-center/${path}`;

/** Servers write amounts as text or number; here they are decimal text, so that no digit gets lost. */
const amount = made(z.catch(z.union([z.string(), z.number()]), '0'), (sent) =>
  typeof sent === 'string'
    ? sent.trim() || '0'
    : sent.toLocaleString('en-US', { useGrouping: false, maximumFractionDigits: 18 }),
);

// ---- points ----

const checkin = z.object({
  /** The server's day, as 2026-03-01. */
  today: text,
  checkedInToday: flag,
  streakDays: count,
  lastCheckinDate: maybeText,
  todayPoints: count,
});
export type TaskCenterCheckinState = z.infer<typeof checkin>;

/**
 * Empty group ids are filtered out, so a list of blanks ends up as no groups at all.
 */
const communityGuide = z.object({
  groupIds: made(listOf(id), (ids) => ids.filter(Boolean)),
  title: text,
  hint: text,
  joinUrl: text,
});
export type TaskCenterCommunityGuide = z.infer<typeof communityGuide>;
/**
 * A guide that doesn't fit turns into undefined, so one bad guide can't make the whole newbie
 * answer fail.
 */
const maybeGuide = z.catch(z.optional(communityGuide), undefined);

/**
 * Several parts fall back one by one instead of failing the answer: `retainCommunityGuide` is true
 * when missing or malformed, `communityGuides` becomes an empty object and `xGuide` an unbound
 * one.
 */
const newbie = z.object({
  /** "claimable", "claimed", "openable", "opened" or "forfeited"; another while tasks are open. */
  status: text,
  items: listOf(z.object({ itemCode: id, status: text, rewardPoints: count })),
  canClaim: flag,
  canOpen: flag,
  openableAt: maybeText,
  /** Ms; 0 where nothing ends. */
  newbieExpireTime: count,
  newbieExpired: z.catch(z.optional(z.boolean()), undefined),
  retainCommunityGuide: z.catch(z._default(z.boolean(), true), true),
  communityGuides: z.catch(z.object({ zh: maybeGuide, en: maybeGuide }), {}),
  communityGuide: maybeGuide,
  xGuide: z.catch(z.object({ bound: flag, profileUrl: text, officialHandle: text }), {
    bound: false,
    profileUrl: '',
    officialHandle: '',
  }),
});
export type TaskCenterNewbie = z.infer<typeof newbie>;
export type TaskCenterNewbieItem = TaskCenterNewbie['items'][number];

/**
 * `available` and `locked` are decimal text. As strings, "10" sorts before "9", so convert them
 * before comparing.
 */
const balance = z.object({
  asset: text,
  available: amount,
  locked: amount,
  payoutBlocked: flag,
});
export type TaskCenterRewardBalance = z.infer<typeof balance>;

/**
 * Reuses the check-in and newbie schemas, so a change to either also changes what home accepts.
 * Their data is still cached apart from the queries that read them alone.
 */
const home = z.object({
  balance: amount,
  todayEarnedPoints: count,
  lotteryChances: count,
  rewards: listOf(balance),
  checkin,
  newbie,
});
export type TaskCenterHome = z.infer<typeof home>;

/**
 * A malformed `budget` reads as 0 used of 0, so a cap of 0 can also mean that none could be read.
 */
const interaction = z.object({
  enabled: flag,
  tasks: listOf(
    z.object({
      taskCode: text,
      enabled: flag,
      /** Null where nothing limits it. */
      dailyLimit: maybeNumber,
      todayCount: count,
      points: count,
      lottery: flag,
    }),
  ),
  designatedAccounts: listOf(
    z.object({ userId: id, enabled: flag, points: count, rewardStatus: text, followed: flag }),
  ),
  pausedToday: flag,
  riskFlagged: flag,
  budget: z.catch(z.object({ used: count, cap: count }), { used: 0, cap: 0 }),
});
export type TaskCenterInteraction = z.infer<typeof interaction>;
export type TaskCenterInteractionTask = TaskCenterInteraction['tasks'][number];
export type TaskCenterDesignatedAccount = TaskCenterInteraction['designatedAccounts'][number];

/** Of everything here: what earns points in one place shows in all others. */
const TASKS = 'tasks';

/** Reads again what is on screen, and the rest when it is opened. Never fails; only the newest answers count. */
export const refreshTaskCenter = (): Promise<void> =>
  queryClient.invalidateQueries({ queryKey: [TASKS] });

/** For whoever pulls a page down, and has to hear that nothing came: fails then. */
export const pullTaskCenter = (): Promise<void> =>
  queryClient.invalidateQueries({ queryKey: [TASKS] }, { throwOnError: true });

/**
 * Just below the 2,147,483,647 ms that a browser timer can hold, about 24.8 days. A longer delay
 * would overflow and fire at once.
 */
const LONGEST_TIMER_MS = 2_147_000_000;
/**
 * Added to the wait, so that the read comes shortly after the deadline and not right on it.
 */
const SETTLED_MS = 250;

/** How long until something ends or opens by itself; false where nothing will. */
export function untilNextDeadline(known: TaskCenterHome | undefined): number | false {
  if (!known) return false;
  const { newbieExpireTime, openableAt } = known.newbie;
  // A past time, a 0 and the NaN that Date.parse gives for an empty text all fail this comparison,
  // so only coming times stay.
  const coming = [newbieExpireTime, Date.parse(openableAt ?? '')].filter((one) => one > Date.now());
  if (coming.length === 0) return false;
  // The nearest deadline wins: with an expiry in 600 s and an opening in 120 s, the wait is
  // 120,000 + 250 = 120,250 ms. Thirty days, 2,592,000,000 ms, are cut to the cap.
  return Math.min(Math.min(...coming) - Date.now() + SETTLED_MS, LONGEST_TIMER_MS);
}

/**
 * The locale is part of the key, so each language has a cache entry of its own.
 */
export const taskCenterHomeQuery = (locale: AppLocale) =>
  queryOptions({
    queryKey: [TASKS, 'home', locale],
    queryFn: ({ signal }) =>
      api.get(at('home'), {
        ...from(home),
        failed: 'taskCenter.loadFailed',
        signal,
        query: { deviceFingerprint: getDeviceFingerprint() },
      }),
    // Works out the wait from the newest data. It is false before the first answer and when
    // nothing is coming, which leaves the polling off. After a capped wait, the read that follows
    // sets the next one.
    refetchInterval: ({ state }) => untilNextDeadline(state.data),
    refetchOnWindowFocus: 'always',
    // The words are the server's: another language reads them again, behind the old ones.
    placeholderData: keepPreviousData,
  });

export const taskCenterInteractionQuery = () =>
  queryOptions({
    queryKey: [TASKS, 'interaction'],
    queryFn: ({ signal }) => api.get(at('interaction'), { ...from(interaction), signal }),
    refetchOnWindowFocus: 'always',
  });

export const taskCenterCheckinQuery = () =>
  queryOptions({
    queryKey: [TASKS, 'checkin'],
    queryFn: ({ signal }) => api.get(at('checkin'), { ...from(checkin), signal }),
  });

export const postTaskCenterCheckin = () =>
  api.post(at('checkin'), {}, from(z.object({ alreadyCheckedIn: flag, multiplierApplied: flag })));

// ---- cards ----

const inventory = z.object({ items: listOf(z.object({ itemCode: text, quantity: count })) });
export type TaskCenterInventory = z.infer<typeof inventory>;

export const taskCenterInventoryQuery = () =>
  queryOptions({
    queryKey: [TASKS, 'inventory'],
    queryFn: ({ signal }) => api.get(at('inventory'), { ...from(inventory), signal }),
  });

const calendar = z.object({
  month: text,
  days: listOf(z.object({ date: text, canMakeup: flag })),
});

/**
 * Without a month, the answer's own `month` tells which one was meant;
 * getTaskCenterLatestMakeupDate counts back from that.
 */
const getTaskCenterCheckinCalendar = (month?: string) =>
  api.get(at('checkin/calendar'), { ...from(calendar), query: { month } });

/**
 * Date.UTC counts months from 0, hence the 2: "2026-03" gives index 1, February. "2026-01" gives
 * -1, which rolls over to "2025-12". Building and printing both in UTC keeps a local time zone
 * from shifting the first of the month into its neighbour.
 */
function monthBefore(month: string): string {
  const [year = 0, number = 0] = month.split('-').map(Number);
  return new Date(Date.UTC(year, number - 2, 1)).toISOString().slice(0, 7);
}

/** The last missed day that a card can make up for, of this month and the one before. */
export async function getTaskCenterLatestMakeupDate(): Promise<string | undefined> {
  // Sorting as text puts the dates in order only while they are written year first, with padded
  // months and days. A month without a day to make up for gives undefined.
  const latestOf = ({ days }: z.infer<typeof calendar>) =>
    days
      .flatMap(({ date, canMakeup }) => (canMakeup ? [date] : []))
      .sort()
      .at(-1);
  // The two months are read one after the other: the second request needs the month named in the
  // first answer, and is skipped when this month already has a day.
  const current = await getTaskCenterCheckinCalendar();
  return (
    latestOf(current) ?? latestOf(await getTaskCenterCheckinCalendar(monthBefore(current.month)))
  );
}

/**
 * Passes no `read` schema, so nothing here describes the answer's shape.
 */
export const postTaskCenterMakeup = (date: string) =>
  api.post(at('checkin/makeup'), { date }, { failed: FAILED, limitMs: LIMIT_MS });

const multiplier = z.object({ enabled: flag, multiplier: count });
export const getTaskCenterMultiplier = () => api.get(at('checkin/multiplier'), from(multiplier));
export const setTaskCenterMultiplier = (enabled: boolean) =>
  api.post(at('checkin/multiplier'), { enabled }, from(multiplier));

// ---- somebody new ----

export const taskCenterNewbieQuery = () =>
  queryOptions({
    queryKey: [TASKS, 'newbie'],
    queryFn: ({ signal }) => api.get(at('newbie'), { ...from(newbie), signal }),
  });

/**
 * The code is encoded because it becomes one segment of the path; a slash in it would otherwise
 * change the route.
 */
export const completeTaskCenterNewbieItem = (itemCode: string, evidence: object) =>
  api.post(
    at(`newbie/items/${encodeURIComponent(itemCode)}/complete`),
    { evidence },
    { failed: FAILED, limitMs: LIMIT_MS },
  );

export const claimTaskCenterNewbieChest = () =>
  api.post(at('newbie/claim'), {}, { failed: 'taskCenter.newbie.claimFailed', limitMs: LIMIT_MS });

/**
 * Flattens the answer to points and items. `rewards.points` wins whenever it is not null, even as
 * 0; with null there and 50 in `pointsAwarded`, the result is 50. Malformed `rewards` count as
 * null points and no items.
 */
const chestOpening = made(
  z.object({
    pointsAwarded: count,
    rewards: z.catch(z.object({ points: maybeNumber, items: inventory.shape.items }), {
      points: null,
      items: [],
    }),
  }),
  ({ pointsAwarded, rewards }) => ({
    points: rewards.points ?? pointsAwarded,
    items: rewards.items,
  }),
);
export type ChestOpenResult = z.infer<typeof chestOpening>;
export const openTaskCenterNewbieChest = () => api.post(at('newbie/open'), {}, from(chestOpening));

/**
 * The two X calls lie outside the task center's path, so they are written out instead of built by
 * `at`.
 */
export const authorizeTaskCenterX = () =>
  api.post('/api/auth/x/authorize', {}, from(z.object({ authorizeUrl: id })));
export const getTaskCenterXBinding = () =>
  api.get('/api/auth/x/binding', from(z.object({ bound: flag })));

// ---- invites ----

const invite = z.object({
  code: text,
  effectiveCount: count,
  availableLotteryChances: count,
  relations: listOf(z.object({ inviteeId: id, registeredAt: text, status: text })),
});
export type TaskCenterInviteInfo = z.infer<typeof invite>;
export type TaskCenterInviteRelation = TaskCenterInviteInfo['relations'][number];

export const taskCenterInviteQuery = () =>
  queryOptions({
    queryKey: [TASKS, 'invite'],
    // Takes the fingerprint as it stands, without waiting, whereas bindTaskCenterInvite awaits
    // ensureDeviceFingerprint before it posts.
    queryFn: ({ signal }) =>
      api.get(at('invite'), {
        ...from(invite),
        signal,
        query: { deviceFingerprint: getDeviceFingerprint() },
      }),
  });

/**
 * `ttlSec` may come as text: "300" becomes 300, and what can't be read as a number becomes 0.
 */
const kaitoCode = z.object({ code: id, ttlSec: z.catch(z.coerce.number(), 0), expiresAt: text });
export const createKaitoConnectCode = () =>
  api.post(
    at('kaito/connect-code'),
    {},
    { ...from(kaitoCode), failed: 'taskCenter.kaito.mintFailed' },
  );
export const kaitoLinkQuery = () =>
  queryOptions({
    queryKey: [TASKS, 'kaito'],
    queryFn: ({ signal }) =>
      api.get(at('kaito/link-status'), { ...from(z.object({ linked: flag })), signal }),
    // Whoever has linked there comes back from another window.
    refetchOnWindowFocus: 'always',
  });

// ---- what points become ----

/** The service does a press once, however often it hears of it. */
const pressed = (key: string) => ({ headers: { 'Idempotency-Key': key } });

export const taskCenterPointsQuery = () =>
  queryOptions({
    queryKey: [TASKS, 'points'],
    // Unwraps the answer, so the cached data is the decimal text itself and not an object around
    // it.
    queryFn: async ({ signal }) =>
      (await api.get(at('points'), { ...from(z.object({ balance: amount })), signal })).balance,
  });

export const taskCenterRewardsQuery = () =>
  queryOptions({
    queryKey: [TASKS, 'rewards'],
    queryFn: async ({ signal }) =>
      (await api.get(at('rewards'), { ...from(z.object({ balances: listOf(balance) })), signal }))
        .balances,
  });

/**
 * One shape for both the points and the rewards ledger; `delta` is decimal text.
 */
const ledgerEntry = z.object({
  id,
  delta: amount,
  title: text,
  bizType: text,
  createdAt: text,
  /** Only tokens name one. */
  asset: text,
});
export type TaskCenterLedgerEntry = z.infer<typeof ledgerEntry>;

const exchangeOrder = z.object({
  id,
  pointsSpent: amount,
  tokenAmount: amount,
  asset: text,
  createdAt: text,
});
export type TaskCenterExchangeOrder = z.infer<typeof exchangeOrder>;

/** The path says what its rows are. */
function readRows<T>(path: string, row: Schema<T>, limit: number) {
  // The cast ties the rows to T, which TypeScript can't work out by itself from a generic schema.
  const read = z.object({ items: listOf(row) }) as Schema<{ items: T[] }>;
  // Asks for page 1 only, so rows beyond `limit` are not reachable through these queries.
  return async ({ signal }: { signal: AbortSignal }): Promise<T[]> =>
    (await api.get(at(path), { ...from(read), signal, query: { page: 1, limit } })).items;
}

/**
 * Path, limit and locale all part the cache, so the same ledger with 20 and with 50 rows is held
 * twice. While a changed key loads, the previous rows stay on show. The locale serves the key
 * only; readRows doesn't receive it.
 */
const page = <T>(path: string, row: Schema<T>, limit: number, locale?: AppLocale) =>
  queryOptions({
    queryKey: [TASKS, path, limit, locale],
    queryFn: readRows(path, row, limit),
    placeholderData: keepPreviousData,
  });

export const pointsLedgerQuery = (locale: AppLocale) =>
  page('points/ledger', ledgerEntry, 50, locale);
export const rewardsLedgerQuery = (locale: AppLocale, limit = 50) =>
  page('rewards/ledger', ledgerEntry, limit, locale);
export const exchangeOrdersQuery = () => page('exchange/orders', exchangeOrder, 50);

const lotteryChance = z.object({
  id,
  status: text,
  usedAt: maybeText,
  createdAt: text,
});
export type TaskCenterLotteryChance = z.infer<typeof lotteryChance>;
export const lotteryChancesQuery = () => page('lottery/chances', lotteryChance, 20);

/**
 * Use one key for one press: a retry has to bring the same key again, and a new exchange needs a
 * new one, or it counts as the old.
 */
export const postTaskCenterExchange = (points: number, key: string) =>
  api.post(
    at('exchange'),
    { points },
    { ...from(z.object({ tokenAmount: amount, asset: text })), ...pressed(key) },
  );

const draw = z.object({ amount, asset: text });
export type TaskCenterLotteryDraw = z.infer<typeof draw>;
/**
 * Follows the same rule for `key` as the exchange: kept for a retry, new for the next draw.
 */
export const postTaskCenterLotteryDraw = (key: string) =>
  api.post(at('lottery/draw'), {}, { ...from(draw), ...pressed(key) });

const inviteBindResult = z.object({
  status: text,
  message: text,
  invalidReason: text,
  alreadyBound: flag,
});
export type InviteBindResult = z.infer<typeof inviteBindResult>;

export async function bindTaskCenterInvite(code: string): Promise<InviteBindResult> {
  // Awaited before the request is built; if it fails, the error reaches the caller and nothing is
  // posted.
  const deviceFingerprint = await ensureDeviceFingerprint();
  // Who is new is for the service to decide.
  const request = { code, deviceFingerprint, isNewUser: true };
  return api.post(at('invite/bind'), request, from(inviteBindResult));
}
