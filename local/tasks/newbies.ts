import { randomInt } from 'node:crypto';
import type { Account } from '@/local/accounts/accounts';
import { Refusal } from '@/local/api/answers';
import type { Migration, Store } from '@/local/store/database';
import type { Cards } from './cards';
import { dayAfter, startOf, today } from './days';
import type { Points } from './points';

export const newbieMigrations: Migration[] = [
  {
    name: 'newbie tasks',
    sql: `
      CREATE TABLE newbie_tasks (
        account INTEGER NOT NULL,
        task TEXT NOT NULL,
        doneAt INTEGER NOT NULL,
        PRIMARY KEY (account, task)
      ) WITHOUT ROWID;
      CREATE TABLE chests (
        account INTEGER PRIMARY KEY,
        openableAt INTEGER NOT NULL,
        openedAt INTEGER,
        points INTEGER NOT NULL
      );
    `,
  },
];

/** The tasks in the order in which they are shown, with their points. */
const TASKS = {
  profile: 20,
  wallet: 30,
  community: 20,
  first_speak: 10,
  bind_x: 30,
  follow_x: 20,
};
export type NewbieTask = keyof typeof TASKS;
const tasks = Object.keys(TASKS) as NewbieTask[];

/** How long an account counts as new. */
const NEW_MS = 7 * 24 * 3_600_000;
export const isNew = ({ createdAt }: Account) => Date.now() < createdAt + NEW_MS;

const CHEST_POINTS = [66, 88, 128, 188];
const CHEST_CARDS = { makeup_card: 1, multiplier_card: 1 } as const;

interface Chest {
  openableAt: number;
  openedAt: number | null;
  points: number;
}

/** The tasks of new users, and the chest that they can claim afterwards. */
export function createNewbies(
  store: Store,
  points: Points,
  cards: Cards,
  /** Checks for tasks that the state of the account shows as done; `finish` reports the others. */
  has: Partial<Record<NewbieTask, (account: Account) => boolean>>,
  onAllTasksDone: (account: Account) => void,
) {
  const doneBy = (account: Account) =>
    store
      .all<{ task: NewbieTask }>('SELECT task FROM newbie_tasks WHERE account = ?', account.id)
      .map(({ task }) => task);
  const hasDoneAllTasks = (account: Account) => doneBy(account).length === tasks.length;
  const chestOf = (account: Account) =>
    store.get<Chest>('SELECT * FROM chests WHERE account = ?', account.id);

  const finish = (account: Account, task: NewbieTask) =>
    store.transaction(() => {
      if (!isNew(account)) return;
      const sql = 'INSERT OR IGNORE INTO newbie_tasks VALUES (?, ?, ?)';
      if (store.run(sql, account.id, task, Date.now()).changes === 0) return;
      points.addEntry(account, 'newbie', task, TASKS[task]);
      if (hasDoneAllTasks(account)) onAllTasksDone(account);
    });

  /** Marks tasks as done that the account shows; they stay done, whatever changes later. */
  function detectDoneTasks(account: Account) {
    if (!isNew(account)) return;
    const done = doneBy(account);
    for (const task of tasks) {
      if (!done.includes(task) && has[task]?.(account)) finish(account, task);
    }
  }

  function state(account: Account) {
    detectDoneTasks(account);
    const done = doneBy(account);
    const chest = chestOf(account);
    const canOpen = !!chest && !chest.openedAt && chest.openableAt <= Date.now();
    const canClaim = !chest && done.length === tasks.length;
    const waiting = isNew(account) ? 'pending' : 'forfeited';
    const unclaimed = canClaim ? 'claimable' : waiting;
    const claimed = canOpen ? 'openable' : 'claimed';
    return {
      status: chest ? (chest.openedAt ? 'opened' : claimed) : unclaimed,
      items: tasks.map((task) => ({
        itemCode: task,
        status: done.includes(task) ? 'done' : 'todo',
        rewardPoints: TASKS[task],
      })),
      canClaim,
      canOpen,
      openableAt: chest ? new Date(chest.openableAt).toISOString() : null,
      newbieExpireTime: account.createdAt + NEW_MS,
      newbieExpired: !isNew(account),
    };
  }

  return {
    state,
    finish,
    hasDoneAllTasks,
    isDone: (account: Account, task: NewbieTask) => doneBy(account).includes(task),

    /** Claims the chest, which can be opened from the next midnight on. */
    claim: (account: Account) =>
      store.transaction(() => {
        if (chestOf(account)) return;
        if (!state(account).canClaim) {
          throw new Refusal(400, ['Complete all tasks first', '请先完成全部任务']);
        }
        const prize = CHEST_POINTS[randomInt(CHEST_POINTS.length)] ?? 0;
        const openableAt = startOf(dayAfter(today()));
        store.run('INSERT INTO chests VALUES (?, ?, NULL, ?)', account.id, openableAt, prize);
      }),
    /** Opens the chest. A repeated request gets the same content, and adds nothing more. */
    open: (account: Account) =>
      store.transaction(() => {
        const chest = chestOf(account);
        // Phones know these refusals by their English words.
        if (!chest) throw new Refusal(400, 'The chest is not openable');
        if (chest.openableAt > Date.now()) throw new Refusal(400, 'Too early to open the chest');
        if (!chest.openedAt) {
          store.run('UPDATE chests SET openedAt = ? WHERE account = ?', Date.now(), account.id);
          points.addEntry(account, 'chest', 'newbie', chest.points);
          cards.give(account, 'makeup_card', CHEST_CARDS.makeup_card);
          cards.give(account, 'multiplier_card', CHEST_CARDS.multiplier_card);
        }
        const items = Object.entries(CHEST_CARDS).map(([itemCode, quantity]) => ({
          itemCode,
          quantity,
        }));
        return { points: chest.points, items };
      }),
  };
}
