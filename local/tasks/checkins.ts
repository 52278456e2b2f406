import type { Account } from '@/local/accounts/accounts';
import { Refusal } from '@/local/api/answers';
import type { Migration, Store } from '@/local/store/database';
import { dayAfter, streakEndingWith, today } from './days';
import type { Cards } from './cards';
import type { Points } from './points';

export const checkinMigrations: Migration[] = [
  {
    name: 'check-ins',
    sql: `
      CREATE TABLE checkins (
        account INTEGER NOT NULL,
        day TEXT NOT NULL,
        PRIMARY KEY (account, day)
      ) WITHOUT ROWID;
      CREATE TABLE multipliers (account INTEGER PRIMARY KEY);
    `,
  },
];

/** The points for a check-in, which grow with the number of days in a row. */
export const pointsFor = (streak: number) => (streak <= 3 ? 10 : streak <= 6 ? 15 : 20);

const MULTIPLIER = 2;
/** How far back a missed day can be made up for. */
const MAKEUP_DAYS = 30;

/** Daily check-ins, and the cards that make up for a missed day or double the points. */
export function createCheckins(store: Store, points: Points, cards: Cards) {
  const daysOf = (account: Account) =>
    store
      .all<{ day: string }>(
        'SELECT day FROM checkins WHERE account = ? ORDER BY day DESC LIMIT 500',
        account.id,
      )
      .map(({ day }) => day);
  const isDoubled = (account: Account) =>
    !!store.get('SELECT 1 AS found FROM multipliers WHERE account = ?', account.id);
  const enter = (account: Account, day: string) =>
    store.run('INSERT OR IGNORE INTO checkins VALUES (?, ?)', account.id, day).changes > 0;

  const state = (account: Account) => {
    const days = daysOf(account);
    const now = today();
    const checkedInToday = days.includes(now);
    const streakDays = streakEndingWith(checkedInToday ? now : dayAfter(now, -1), days);
    return {
      today: now,
      checkedInToday,
      streakDays,
      lastCheckinDate: days[0] ?? null,
      todayPoints: pointsFor(streakDays + (checkedInToday ? 0 : 1)),
    };
  };
  /** Whether a missed day can be made up for: there must be a check-in before it. */
  const canMakeUp = (day: string, days: readonly string[]) =>
    day < today() &&
    day >= dayAfter(today(), -MAKEUP_DAYS) &&
    !days.includes(day) &&
    day > (days.at(-1) ?? '9999');

  return {
    state,
    isDoubled,
    enter,

    checkIn: (account: Account) =>
      store.transaction(() => {
        const { today: day, todayPoints } = state(account);
        if (!enter(account, day)) return { alreadyCheckedIn: true, multiplierApplied: false };
        const multiplierApplied = isDoubled(account) && cards.take(account, 'multiplier_card');
        store.run('DELETE FROM multipliers WHERE account = ?', account.id);
        const earned = todayPoints * (multiplierApplied ? MULTIPLIER : 1);
        points.addEntry(account, 'checkin', day, earned);
        return { alreadyCheckedIn: false, multiplierApplied, points: earned };
      }),

    calendar(account: Account, month = today().slice(0, 7)) {
      const days = daysOf(account);
      const all = Array.from({ length: 31 }, (_, index) => dayAfter(`${month}-01`, index));
      return {
        month,
        days: all
          .filter((day) => day.startsWith(month))
          .map((date) => ({
            date,
            checkedIn: days.includes(date),
            canMakeup: canMakeUp(date, days),
          })),
      };
    },
    makeUp(account: Account, day: string) {
      store.transaction(() => {
        if (!canMakeUp(day, daysOf(account))) {
          throw new Refusal(400, ['This day can’t be made up for', '该日期无法补签']);
        }
        if (!cards.take(account, 'makeup_card')) {
          throw new Refusal(400, ['You have no makeup card', '暂无补签卡']);
        }
        enter(account, day);
      });
    },

    multiplier: (account: Account) => ({ enabled: isDoubled(account), multiplier: MULTIPLIER }),
    setMultiplier(account: Account, isOn: boolean) {
      if (isOn && cards.count(account, 'multiplier_card') === 0) {
        throw new Refusal(400, ['You have no multiplier card', '暂无翻倍卡']);
      }
      const sql = isOn
        ? 'INSERT OR IGNORE INTO multipliers VALUES (?)'
        : 'DELETE FROM multipliers WHERE account = ?';
      store.run(sql, account.id);
      return { enabled: isOn, multiplier: MULTIPLIER };
    },
  };
}
