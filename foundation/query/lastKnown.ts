import { notifyManager, type QueryKey, type QueryPersister } from '@tanstack/react-query';
import * as z from 'zod/mini';
import { filledText, type Schema } from '@/foundation/schemas/schemas';
import type { StoredRecord } from '@/foundation/storage/storedRecord';

export interface KeptAnswer<T> {
  /** The hash of the query that it answers. */
  of: string;
  data: T;
}

/** The stored form of a query's last answer; `data` reads the answer itself. */
export const storedAnswerSchema = <T>(data: Schema<T>): Schema<KeptAnswer<T>> =>
  z.object({ of: filledText, data });

/**
 * Stores the last answer of a query on the device: after a start it shows at once, while a new one is loaded.
 * Only the newest answer is stored, in the record that `recordOf` returns.
 */
export const storedQueryPersister =
  <T, Key extends QueryKey>(
    recordOf: () => StoredRecord<KeptAnswer<T>> | undefined,
  ): QueryPersister<T, Key> =>
  async (ask, context, query) => {
    const record = recordOf();
    const kept = query.state.data === undefined ? await record?.read() : undefined;
    if (kept?.of === query.queryHash) {
      notifyManager.schedule(() => {
        query.setState({ dataUpdatedAt: 0 });
        void query.fetch().catch(() => undefined);
      });
      return kept.data;
    }
    const data = await ask(context);
    // Aborted at the end of a session, whose records are gone by then.
    if (!context.signal.aborted) void record?.write({ of: query.queryHash, data });
    return data;
  };
