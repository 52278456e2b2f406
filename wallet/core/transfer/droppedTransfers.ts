import * as z from 'zod/mini';
import { id, listOf } from '@/foundation/schemas/schemas';
import { accountRecord, recordBy } from '@/foundation/storage/storedRecord';

const MOST = 100;

const recordOf = accountRecord(
  'vorna_dropped_transfers',
  recordBy<{ hashes: string[] }>(z.object({ hashes: listOf(id) })),
);

/** Hashes of transfers that were refused or given up by their payer. Their cards may stand in a chat. */
export const droppedTransfers = async (owner: string): Promise<string[]> =>
  (await recordOf(owner).read())?.hashes ?? [];

export const noteDroppedTransfer = (owner: string, txHash: string): Promise<void> =>
  recordOf(owner).update((known) => ({
    hashes: [...(known?.hashes ?? []), txHash.toLowerCase()].slice(-MOST),
  }));

/** A wallet that signs the same payment once more gives it the same hash: now it was sent after all. */
export const forgetDroppedTransfer = (owner: string, txHash: string): Promise<void> =>
  recordOf(owner).update((known) => {
    const hashes = (known?.hashes ?? []).filter((one) => one !== txHash.toLowerCase());
    return hashes.length > 0 ? { hashes } : undefined;
  });
