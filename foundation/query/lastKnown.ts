import { notifyManager, type QueryKey, type QueryPersister } from '@tanstack/react-query';
import * as z from 'zod/mini';
import { filledText, type Schema } from '@/foundation/schemas/schemas';
import type { StoredRecord } from '@/foundation/storage/storedRecord';

export interface KeptAnswer<T> {
  /** Which question it answers. */
  of: string;
  data: T;
}

/** The stored form of a query's last answer; `data` reads the answer itself. */
export const storedAnswerSchema = <T>(data: Schema<T>): Schema<KeptAnswer<T>> =>
  z.object({ of: filledText, data });

/**
 * For a query whose last answer stays on the device: after a start it shows that at once and asks behind it.
 * One answer is kept, the newest; `recordOf` names whose.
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
