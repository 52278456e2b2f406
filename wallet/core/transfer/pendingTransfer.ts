import { asFilledText, asNumber } from '@/foundation/api/records';
import { deviceRecord, jsonRecord } from '@/foundation/storage/storedRecord';
import type { TransferRecoveryInfo } from '../signing/signing.types';

/** A transfer that a wallet is asked to sign, so that it can be finished without the page that began it. */
export interface PendingTransfer extends TransferRecoveryInfo {
  /** Of the hand-off that will bring the answer. */
  state: string;
  /** Whose it is: nobody else's session may finish it. */
  userId: string;
  createdAt: number;
  /** The answer, from its arrival until the chain has taken it or refused it for good. */
  signedTx?: string;
}

const optional = ['tokenAddress', 'peerUserId', 'signedTx'] as const;

const record = deviceRecord(
  'vorna_pending_browser_wallet_transfer',
  jsonRecord<PendingTransfer>((stored) => {
    const text = (name: string) => asFilledText(stored[name]) ?? '';
    const createdAt = asNumber(stored.createdAt);
    const [state, userId, from, chainId] = ['state', 'userId', 'from', 'chainId'].map(text);
    if (!state || !userId || !from || !chainId || createdAt === undefined) return undefined;
    const urls = Array.isArray(stored.rpcUrls) ? stored.rpcUrls : [];
    const filled = optional.flatMap((name) => (text(name) ? [[name, text(name)]] : []));
    return {
      state,
      userId,
      createdAt,
      from,
      chainId,
      rpcUrls: urls.flatMap((url) => asFilledText(url) ?? []),
      preferUrl: text('preferUrl'),
      toAddress: text('toAddress'),
      amount: text('amount'),
      symbol: text('symbol'),
      ...Object.fromEntries(filled),
    };
  }),
);

export const keepTransfer = (transfer: PendingTransfer): Promise<void> => record.write(transfer);
export const readPendingTransfer = (): Promise<PendingTransfer | undefined> => record.read();

/** Forgets the transfer of that hand-off, or whatever there is when none is named. */
export const dropTransfer = (state?: string): Promise<void> =>
  record.update((known) => (state && known?.state !== state ? known : undefined));
