import { type UnknownRecord, asFilledText, recordsOf } from '@/foundation/api/records';
import type { TransferIngestRecord } from '@/foundation/api/wallet';
import { accountRecord, jsonRecord } from '@/foundation/storage/storedRecord';

/** A payment that is made, with all that others are to hear of it. */
export interface SentTransfer extends Omit<TransferIngestRecord, 'fromAddress'> {
  /** Who has paid. */
  userId: string;
  /** Who is told in the chat; left out when nobody is. */
  peerUserId?: string;
}

const NEEDED = ['userId', 'from', 'chainId', 'txHash', 'toAddress', 'amount', 'symbol'] as const;
const OPTIONAL = ['tokenAddress', 'peerUserId'] as const;

function readSent(stored: UnknownRecord): SentTransfer[] {
  const fields = [...NEEDED, ...OPTIONAL].flatMap((name) => {
    const text = asFilledText(stored[name]);
    return text ? [[name, text] as const] : [];
  });
  const sent = Object.fromEntries(fields) as unknown as SentTransfer;
  return NEEDED.every((name) => sent[name]) ? [sent] : [];
}

const record = accountRecord(
  'vorna_untold_transfers',
  jsonRecord((stored) => ({ transfers: recordsOf(stored.transfers).flatMap(readSent) })),
);

/** Payments that not everybody has heard of yet, as when the app ended right after one. */
export const untoldTransfersOf = async (userId: string): Promise<SentTransfer[]> =>
  (await record(userId).read())?.transfers ?? [];

const change = (userId: string, next: (all: SentTransfer[]) => SentTransfer[]): Promise<void> =>
  record(userId).update((known) => {
    const transfers = next(known?.transfers ?? []);
    return transfers.length ? { transfers } : undefined;
  });

export const keepUntold = (sent: SentTransfer): Promise<void> =>
  change(sent.userId, (all) => [
    ...all.filter(({ txHash }) => txHash !== sent.txHash),
    // Without whatever else its sender knows of it.
    ...readSent({ ...sent }),
  ]);

export const dropUntold = (sent: SentTransfer): Promise<void> =>
  change(sent.userId, (all) => all.filter(({ txHash }) => txHash !== sent.txHash));
