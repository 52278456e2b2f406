import { AppError } from '@/foundation/errors/appError';
import { withTimeout } from '@/foundation/flow/withTimeout';

const PATIENCE_MS = 5000;

/** Remembers a list as it is; what has come into it since then tells of a change whose answer got lost. */
export async function findNewRows<Row extends { id: string }>(
  read: () => Promise<readonly Row[]>,
): Promise<() => Promise<Row[]>> {
  const before = await withTimeout(read(), PATIENCE_MS).catch(() => null);
  return async () => {
    if (!before) throw new AppError('unconfirmed');
    const known = new Set(before.map(({ id }) => id));
    return (await read()).filter(({ id }) => !known.has(id));
  };
}
