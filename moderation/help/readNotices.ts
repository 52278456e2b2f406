import { queryOptions } from '@tanstack/react-query';
import { queryClient } from '@/foundation/query/queryClient';
import { accountRecord, versionedRecord } from '@/foundation/storage/storedRecord';
import type { RecordRow } from '@/moderation/appeals/violationRecords';

const recordOf = accountRecord(
  'vorna_read_notices',
  versionedRecord<{ notices: readonly string[] }>(1, ({ notices }) =>
    Array.isArray(notices)
      ? { notices: notices.filter((notice) => typeof notice === 'string') }
      : undefined,
  ),
);

/** A decision about an appeal is news, though its row was read before. */
const noticeOf = ({ key, opens }: RecordRow): string =>
  'appeal' in opens ? `${key}-${opens.appeal.status}` : key;

/** The notices that the user has read on this device. */
export const readNoticesQuery = (userID: string) =>
  queryOptions({
    queryKey: ['me', 'readNotices', userID],
    queryFn: async () => (await recordOf(userID).read())?.notices ?? [],
    staleTime: Infinity,
  });

export const unreadOf = (rows: readonly RecordRow[], read: readonly string[]): RecordRow[] =>
  rows.filter((row) => !read.includes(noticeOf(row)));

/** Keeps no marks of notices that are gone from the list. */
export function markNoticesRead(
  userID: string,
  rows: readonly RecordRow[],
  unread: readonly RecordRow[],
): void {
  const notices = rows.filter((row) => !unread.includes(row)).map(noticeOf);
  queryClient.setQueryData(readNoticesQuery(userID).queryKey, notices);
  recordOf(userID)
    .write({ notices })
    .catch((error: unknown) => console.warn('[notices] stay unread', error));
}
