import type { Account } from '@/local/accounts/accounts';
import { createAppeals } from '@/local/moderation/appeals';
import { createPenalties } from '@/local/moderation/penalties';
import type { LocalContext } from '@/local/service';

const DAY_MS = 24 * 3_600_000;

/** The id of the penalty that a notice in Maya's chats is about. */
export const NOTICED_VIOLATION = 4711;

export function seedViolations(context: LocalContext, maya: Account, noticedAt: number): void {
  const penalties = createPenalties(context);
  const appeals = createAppeals(context.store, penalties);
  const mistake = penalties.add(maya, {
    id: 4102,
    penalty: 'warning',
    reason: 'spam',
    at: noticedAt - 4 * DAY_MS,
  });
  const words = 'I sent my own exhibition dates, once to each group.';
  const { id } = appeals.add(maya, mistake.id, words, [], noticedAt - 3 * DAY_MS);
  const appeal = appeals.find(Number(id));
  if (appeal) appeals.decide(appeal, 'approved', null, noticedAt - 2 * DAY_MS);
  penalties.revoke(mistake);
  penalties.add(maya, {
    id: NOTICED_VIOLATION,
    penalty: 'hide_content',
    reason: 'other',
    at: noticedAt,
  });
}
