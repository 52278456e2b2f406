import * as z from 'zod/mini';
import { keepPreviousData, queryOptions, type QueryKey } from '@tanstack/react-query';
import { listOf, transformed, type Schema } from '@/foundation/schemas/schemas';
import { queryClient } from '@/foundation/query/queryClient';
import { api } from '@/foundation/api/client';
import type { AppLocale } from '@/foundation/i18n/language';

export const TASKS_FAILED = 'assets.loadFailed';
export const TASKS_LIMIT_MS = 15_000;
export const readOptions = <T>(read: Schema<T>) =>
  ({ read, failed: TASKS_FAILED, limitMs: TASKS_LIMIT_MS }) as const;
export const taskPath = (path: string) => `/api/task-center/${path}`;

/** Servers write amounts as text or number; here they are decimal text, so that no digit gets lost. */
export const amount = transformed(z.catch(z.union([z.string(), z.number()]), '0'), (sent) =>
  typeof sent === 'string'
    ? sent.trim() || '0'
    : sent.toLocaleString('en-US', { useGrouping: false, maximumFractionDigits: 18 }),
);

/** The key of all Task Center data: points earned in one place change the others, too. */
export const taskCenterKey = 'tasks';

/** Reads the data on screen again, and the rest when it is opened. Never fails; only the newest answers count. */
export const refreshTaskCenter = (): Promise<void> =>
  queryClient.invalidateQueries({ queryKey: [taskCenterKey] });

/**
 * Reads the same for a page that has to tell of failures: fails when one of the page's own queries does. Whatever else
 * is on screen, as on the pages below, fails quietly.
 */
export async function pullTaskCenter(...own: readonly { queryKey: QueryKey }[]): Promise<void> {
  await refreshTaskCenter();
  for (const { queryKey } of own) {
    const error = queryClient.getQueryState(queryKey)?.error;
    if (error) throw error;
  }
}

/** The path says what its rows are. */
function readRows<T>(path: string, row: Schema<T>, limit: number) {
  const read = z.object({ items: listOf(row) }) as Schema<{ items: T[] }>;
  return async ({ signal }: { signal: AbortSignal }): Promise<T[]> =>
    (await api.get(taskPath(path), { ...readOptions(read), signal, query: { page: 1, limit } }))
      .items;
}

export const page = <T>(path: string, row: Schema<T>, limit: number, locale?: AppLocale) =>
  queryOptions({
    queryKey: [taskCenterKey, path, limit, locale],
    queryFn: readRows(path, row, limit),
    placeholderData: keepPreviousData,
  });
