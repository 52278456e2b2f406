import type { Account } from '@/local/accounts/accounts';
import type { Migration, Store } from '@/local/store/database';

export const cardMigrations: Migration[] = [
  {
    name: 'task cards',
    sql: `
      CREATE TABLE task_cards (
        account INTEGER NOT NULL,
        card TEXT NOT NULL,
        quantity INTEGER NOT NULL,
        PRIMARY KEY (account, card)
      ) WITHOUT ROWID;
    `,
  },
];

const CARDS = ['makeup_card', 'multiplier_card'] as const;
export type Card = (typeof CARDS)[number];
export type Cards = ReturnType<typeof createCards>;

/** Cards that people have earned: for a missed check-in, or for double points. */
export function createCards(store: Store) {
  const count = (account: Account, card: Card) =>
    store.get<{ quantity: number }>(
      'SELECT quantity FROM task_cards WHERE account = ? AND card = ?',
      account.id,
      card,
    )?.quantity ?? 0;
  return {
    count,
    all: (account: Account) =>
      CARDS.map((itemCode) => ({ itemCode, quantity: count(account, itemCode) })),
    give: (account: Account, card: Card, quantity: number) =>
      void store.run(
        `INSERT INTO task_cards VALUES (?, ?, ?)
         ON CONFLICT DO UPDATE SET quantity = quantity + excluded.quantity`,
        account.id,
        card,
        quantity,
      ),
    /** Uses up a card; false where there is none. */
    take: (account: Account, card: Card): boolean =>
      store.run(
        'UPDATE task_cards SET quantity = quantity - 1 WHERE account = ? AND card = ? AND quantity > 0',
        account.id,
        card,
      ).changes > 0,
  };
}
