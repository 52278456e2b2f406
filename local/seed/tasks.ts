/*
 * Gives Maya, Leo and Wen a past at the task center, then adds the designated accounts and a short
 * community chat. seedTasks builds the points, tokens, cards and check-ins over one store and
 * walks through LIVES, turning "days ago" into days and times, so the past always ends just before
 * today. Whoever is named must already be in the map of people, or the seeding throws.
 */
import type { Account } from '@/local/accounts/accounts';
import type { LocalContext } from '@/local/service';
import { createCards } from '@/local/tasks/cards';
import { createCheckins, pointsFor } from '@/local/tasks/checkins';
import { COMMUNITIES } from '@/local/tasks/community';
import { dayAfter, startOf, today } from '@/local/tasks/days';
import type { NewbieTask } from '@/local/tasks/newbies';
import { createPoints, type PointsEntry } from '@/local/tasks/points';
import { createTokens, MILLION, type Asset, type TokenEntry } from '@/local/tasks/tokens';

const HOUR_MS = 3_600_000;

interface TaskLife {
  /** Days ago. Today's check-in is left to whoever signs in as this person. */
  checkins: number[];
  /**
   * The points earned for each finished task.
   */
  newbie: Partial<Record<NewbieTask, number>>;
  /** Days ago, what for, how many. */
  points: [daysAgo: number, what: PointsEntry, points: number][];
  /**
   * Whole units; they are multiplied by MILLION when they are entered.
   */
  tokens: [daysAgo: number, kind: TokenEntry, asset: Asset, amount: number][];
  /**
   * Makeup cards. Whoever has at least one also gets a single multiplier card.
   */
  cards: number;
  /** Friends whom they have invited; the first `valid` of them count. */
  invited: string[];
  /**
   * With 0, every invitation is still waiting and brings no draw.
   */
  valid: number;
}

/**
 * The entries of one person fit together: Maya's exchange five days ago takes 60 points and brings
 * 60 VORNA, and her lottery prizes fall 6 and 2 days ago, the days on which her first two draws
 * are used.
 */
const LIVES: Record<string, TaskLife> = {
  maya: {
    checkins: [1, 2, 3, 4, 6, 7, 8, 9],
    newbie: { profile: 20, wallet: 30, first_speak: 10 },
    points: [
      [8, 'like', 2],
      [8, 'like', 2],
      [6, 'post', 50],
      [5, 'exchange', -60],
      [3, 'comment', 4],
      [2, 'follow_any', 5],
      [1, 'repost', 4],
      [1, 'post', 50],
    ],
    tokens: [
      [7, 'invite_tier', 'USDT', 1],
      [6, 'lottery', 'USDT', 5],
      [5, 'exchange', 'VORNA', 60],
      [2, 'lottery', 'VORNA', 5],
    ],
    cards: 2,
    invited: ['grace', 'jonas', 'noor', 'tom'],
    valid: 3,
  },
  leo: {
    checkins: [1, 2, 3, 4, 5, 6],
    newbie: { profile: 20, wallet: 30, community: 20, first_speak: 10, bind_x: 30, follow_x: 20 },
    points: [
      [3, 'post', 50],
      [2, 'like', 2],
    ],
    tokens: [],
    cards: 0,
    invited: ['sofia'],
    valid: 0,
  },
  wen: {
    checkins: [2, 3],
    newbie: { profile: 20, first_speak: 10 },
    points: [[3, 'comment', 4]],
    tokens: [],
    cards: 1,
    invited: [],
    valid: 0,
  },
};

/** Accounts that bring points to their followers, and how many. */
const DESIGNATED = { sofia: 20, yifan: 20 };

const COMMUNITY_TALK = [
  ['en', 'tom', 'Good morning! Does the check-in day end at midnight here or in Shanghai?'],
  ['en', 'grace', 'In Shanghai. I keep my row going over breakfast.'],
  ['zh', 'yifan', '大家早！今天的签到别忘了'],
  ['zh', 'xiaoyu', '已经连续签到一周啦'],
] as const;

/** Writes the past of some people at the task center. */
export function seedTasks(
  { store, gate, im }: LocalContext,
  people: ReadonlyMap<string, Account>,
): void {
  const points = createPoints(store);
  const tokens = createTokens(store, gate.wallets);
  const cards = createCards(store);
  const checkins = createCheckins(store, points, cards);
  // A key without an account stops the seeding instead of leaving a gap.
  const find = (key: string) => {
    const account = people.get(key);
    if (!account) throw new Error(`Nobody here is called ${key}`);
    return account;
  };
  // Hours count from the start of that day, not back from now.
  const timeOf = (daysAgo: number, hour: number) =>
    startOf(dayAfter(today(), -daysAgo)) + hour * HOUR_MS;

  for (const [key, life] of Object.entries(LIVES)) {
    const account = find(key);
    let row = 0;
    // Oldest first, because the row below is counted forwards; sorted as a copy, so LIVES stays as
    // it is.
    const days = [...life.checkins].sort((one, other) => other - one);
    for (const [index, daysAgo] of days.entries()) {
      // Maya's days 9, 8, 7, 6, 4, 3, 2, 1 give the rows 1, 2, 3, 4, 1, 2, 3, 4, since 6 - 4 is
      // not 1. The first day has none before it: 0 - 9 is not 1 either, so it begins a row.
      row = (days[index - 1] ?? 0) - daysAgo === 1 ? row + 1 : 1;
      const day = dayAfter(today(), -daysAgo);
      checkins.enter(account, day);
      points.addEntry(account, 'checkin', day, pointsFor(row), timeOf(daysAgo, 9));
    }
    for (const [task, earned] of Object.entries(life.newbie)) {
      store.run('INSERT INTO newbie_tasks VALUES (?, ?, ?)', account.id, task, timeOf(1, 10));
      points.addEntry(account, 'newbie', task, earned, timeOf(1, 10));
    }
    for (const [index, [daysAgo, what, earned]] of life.points.entries()) {
      // The index keeps Maya's two equal likes apart and also sets the hour: 11:00, 12:00 and so
      // on.
      points.addEntry(account, what, `before-${index}`, earned, timeOf(daysAgo, 11 + index));
    }
    for (const [index, [daysAgo, kind, asset, amount]] of life.tokens.entries()) {
      const about = `before-${index}`;
      const time = timeOf(daysAgo, 12 + index);
      tokens.addEntry(account.id, kind, about, asset, amount * MILLION, time);
    }
    if (life.cards > 0) {
      cards.give(account, 'makeup_card', life.cards);
      cards.give(account, 'multiplier_card', 1);
    }
    for (const [index, friend] of life.invited.entries()) {
      // Index 0 was invited 8 days ago, index 3 five days ago.
      const time = timeOf(8 - index, 15);
      const isValid = index < life.valid;
      store.run(
        'INSERT INTO invites (invitee, inviter, boundAt, validAt) VALUES (?, ?, ?, ?)',
        find(friend).id,
        account.id,
        time,
        isValid ? time + 24 * HOUR_MS : null,
      );
      // A friend who does not count yet has a null validAt and brings no draw.
      if (!isValid) continue;
      const draw = 'INSERT INTO draws (account, invitee, createdAt, usedAt) VALUES (?, ?, ?, ?)';
      // The first two draws were used 6 and 2 days ago, each after the draw came into being 7 and
      // 6 days ago. Maya's third is still open.
      const usedAt = index < 2 ? timeOf(6 - 4 * index, 13) : null;
      store.run(draw, account.id, find(friend).id, time + 24 * HOUR_MS, usedAt);
    }
  }
  for (const [key, prize] of Object.entries(DESIGNATED)) {
    store.run('INSERT INTO designated_accounts VALUES (?, ?)', find(key).id, prize);
  }

  for (const [index, [language, key, text]] of COMMUNITY_TALK.entries()) {
    const { groupID } = COMMUNITIES[language];
    const user = find(key).imUserId;
    // Joins first, as the line below is written in the group in this person's name.
    im.groups.join(user, groupID);
    const minutesAgo = 400 - index * 7;
    // Seconds here, unlike the milliseconds above. The four lines fall 400, 393, 386 and 379
    // minutes ago.
    im.at(Math.floor(Date.now() / 1000) - minutesAgo * 60, () =>
      im.write(user, { group: groupID }, { type: 'TIMTextElem', payload: { text } }),
    );
  }
}
