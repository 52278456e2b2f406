import { AppError } from '@/foundation/errors/appError';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { forSameAccount } from '@/foundation/session/perAccount';

const PATIENCE_MS = 5000;

/**
 * Remembers the rows of a list. The returned function gives those that were added since, which shows whether a change
 * with a lost answer was made.
 */
export async function findNewRows<Row extends { id: string }>(
  read: () => Promise<readonly Row[]>,
): Promise<() => Promise<Row[]>> {
  // Fails after a change of accounts: the next user must not make the change that follows.
  const before = await forSameAccount(() => withTimeout(read(), PATIENCE_MS).catch(() => null));
  return async () => {
    if (!before) throw new AppError('unconfirmed');
    const known = new Set(before.map(({ id }) => id));
    return (await read()).filter(({ id }) => !known.has(id));
  };
}
