import { randomInt } from 'node:crypto';
import type { Account, Accounts } from '@/local/accounts/accounts';
import type { Deed, Reward } from '@/local/deeds';
import type { Migration, Store } from '@/local/store/database';
import { today } from './days';
import type { Points } from './points';

export const socialMigrations: Migration[] = [
  {
    name: 'social tasks',
    sql: `
      CREATE TABLE social_deeds (
        account INTEGER NOT NULL,
        task TEXT NOT NULL,
        about TEXT NOT NULL,
        day TEXT NOT NULL,
        PRIMARY KEY (account, task, about)
      ) WITHOUT ROWID;
      CREATE INDEX social_deeds_by_day ON social_deeds (account, day);
      CREATE TABLE designated_accounts (account INTEGER PRIMARY KEY, points INTEGER NOT NULL);
    `,
  },
];

interface Task {
  points: number;
  dailyLimit: number;
  /** Pays one in so many, by chance. */
  oneIn?: number;
}

const TASKS = {
  post: { points: 50, dailyLimit: 3, oneIn: 3 },
  like: { points: 2, dailyLimit: 10 },
  comment: { points: 4, dailyLimit: 5 },
  repost: { points: 4, dailyLimit: 5 },
  follow_any: { points: 5, dailyLimit: 5 },
} satisfies Record<string, Task>;
type TaskCode = keyof typeof TASKS;
const codes = Object.keys(TASKS) as TaskCode[];

const TASK_OF: Partial<Record<Deed, TaskCode>> = {
  post: 'post',
  like: 'like',
  comment: 'comment',
  repost: 'repost',
  follow: 'follow_any',
};

/** For everybody together, in points a day. */
const DAILY_BUDGET = 12_000;

/** What people do with the posts of others, and how much of it pays. */
export function createSocialTasks(store: Store, accounts: Accounts, points: Points) {
  const countToday = (account: Account, task: string) =>
    store.get<{ count: number }>(
      'SELECT count(*) AS count FROM social_deeds WHERE account = ? AND day = ? AND task = ?',
      account.id,
      today(),
      task,
    )?.count ?? 0;
  const usedToday = () => codes.reduce((sum, code) => sum + points.earnedTodayFor(code), 0);
  /** False for what has counted before. */
  const count = (account: Account, task: string, about: string) =>
    store.run(
      'INSERT OR IGNORE INTO social_deeds VALUES (?, ?, ?, ?)',
      account.id,
      task,
      about,
      today(),
    ).changes > 0;

  function follow(account: Account, about: string): Reward | undefined {
    const other = accounts.byAnyId(about);
    const designated =
      other &&
      store.get<{ points: number }>(
        'SELECT points FROM designated_accounts WHERE account = ?',
        other.id,
      );
    if (!designated || !count(account, 'follow_designated', other.imUserId)) return undefined;
    points.enter(account, 'follow_designated', other.imUserId, designated.points);
    const reward = { taskCode: 'follow_designated', status: 'credited' } as const;
    return { ...reward, points: designated.points, todayCount: 1, dailyLimit: null };
  }

  function earn(account: Account, taskCode: TaskCode, about: string): Reward | undefined {
    const { points: prize, dailyLimit, oneIn }: Task = TASKS[taskCode];
    const isOver = countToday(account, taskCode) >= dailyLimit || usedToday() >= DAILY_BUDGET;
    if (isOver || !count(account, taskCode, about)) return undefined;
    const day = { todayCount: countToday(account, taskCode), dailyLimit };
    const won = oneIn === undefined ? undefined : randomInt(oneIn) === 0;
    if (won === false) return { taskCode, status: 'lost', points: 0, won, ...day };
    points.enter(account, taskCode, about, prize);
    return { taskCode, status: 'credited', points: prize, won, ...day };
  }

  return {
    did: (account: Account, deed: Deed, about: string): Reward | undefined =>
      store.transaction(() => {
        const task = TASK_OF[deed];
        const isOwn = deed === 'follow' && accounts.byAnyId(about)?.id === account.id;
        if (!task || isOwn) return undefined;
        return (deed === 'follow' && follow(account, about)) || earn(account, task, about);
      }),

    designate: (account: Account, prize: number) =>
      void store.run('INSERT OR REPLACE INTO designated_accounts VALUES (?, ?)', account.id, prize),

    state(account: Account) {
      const designated = store.all<{ account: number; points: number }>(
        'SELECT * FROM designated_accounts',
      );
      const used = usedToday();
      return {
        enabled: true,
        tasks: codes.map((taskCode) => {
          const { points: prize, dailyLimit, oneIn }: Task = TASKS[taskCode];
          const todayCount = countToday(account, taskCode);
          const lottery = oneIn !== undefined;
          return { taskCode, enabled: true, dailyLimit, todayCount, points: prize, lottery };
        }),
        designatedAccounts: designated.flatMap(({ account: id, points: prize }) => {
          const other = accounts.byId(id);
          if (!other || other.status !== 'active' || id === account.id) return [];
          const isPaid = !!points.entry(account, 'follow_designated', other.imUserId);
          return {
            userId: other.imUserId,
            enabled: true,
            points: prize,
            rewardStatus: isPaid ? 'credited' : 'none',
            followed: isPaid,
          };
        }),
        pausedToday: used >= DAILY_BUDGET,
        riskFlagged: false,
        budget: { used: Math.min(used, DAILY_BUDGET), cap: DAILY_BUDGET },
      };
    },
  };
}
