import type { FetchQueryOptions, QueryKey } from '@tanstack/react-query';
import { AppError } from '@/foundation/errors/appError';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { queryClient } from '@/foundation/query/queryClient';

const PATIENCE_MS = 5000;

/** Remembers a list as it is; what has come into it since then tells of a change whose answer got lost. */
export async function findNewRows<Row extends { id: string }, Key extends QueryKey>(
  list: FetchQueryOptions<Row[], Error, Row[], Key>,
): Promise<() => Promise<Row[]>> {
  const before = await withTimeout(queryClient.fetchQuery(list), PATIENCE_MS).catch(() => null);
  return async () => {
    if (!before) throw new AppError('unconfirmed');
    const known = new Set(before.map(({ id }) => id));
    const rows = await queryClient.fetchQuery({ ...list, staleTime: 0 });
    return rows.filter(({ id }) => !known.has(id));
  };
}
