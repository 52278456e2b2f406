import { expect, it } from 'vitest';
import type { RedpacketHistoryItem } from '@/foundation/api/redpackets';
import { t } from '@/foundation/i18n/texts';
import { historyFacts } from './historyTexts';

it.each([
  ['received', 'refunded', 'Claimed · Group chat'],
  ['received', 'completed', 'Completed · Group chat'],
  ['sent', 'refunded', 'Refunded · Group chat'],
] as const)('a red packet that was %s and is %s reads "%s"', (role, status, line) => {
  const item = { role, status, chatType: 'group' } as RedpacketHistoryItem;
  expect(historyFacts(item, t)).toBe(line);
});
