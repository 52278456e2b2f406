import { expect, it } from 'vitest';
import { recordRows } from '@/moderation/appeals/violationRecords';
import { t } from '@/foundation/i18n/texts';
import { queryClient } from '@/foundation/query/queryClient';
import type { EligibleViolation, UgcAppeal } from '@/foundation/api/appeals.types';
import { markNoticesRead, readNoticesQuery, unreadOf } from './readNotices';

it('a notice stays read until its appeal is decided', async () => {
  const rowsWith = (status: UgcAppeal['status']) =>
    recordRows([{ violationId: '7' } as EligibleViolation], [{ id: '1', status } as UgcAppeal], t);
  const unread = async (rows: ReturnType<typeof rowsWith>) =>
    unreadOf(rows, await queryClient.fetchQuery({ ...readNoticesQuery('maya'), staleTime: 0 }));
  const before = rowsWith('pending');
  expect(await unread(before)).toEqual(before);
  markNoticesRead('maya', before, []);
  expect(await unread(before)).toEqual([]);
  const decided = rowsWith('approved');
  expect(await unread(decided)).toEqual([decided[1]]);
});
