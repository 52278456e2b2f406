import { asFilledText, asNumber, type UnknownRecord } from '@/foundation/api/records';
import { recordsOf } from '@/foundation/api/wallet';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { accountRecord, jsonRecord } from '@/foundation/storage/storedRecord';

/** A red packet whose payment has begun and whose report is not accepted yet. */
export interface Funding {
  redpacketId: string;
  /** The wallet that pays. */
  from: string;
  createdAt: number;
  /** The payment, once it is signed or the wallet has sent it. */
  signedTx?: string;
  txHash?: string;
  /** Of the hand-off that may still bring the payment. */
  state?: string;
  /** For the user, should it be refused: amount and symbol. */
  amount?: string;
}

const OPTIONAL = ['signedTx', 'txHash', 'state', 'amount'] as const;

function readFunding(stored: UnknownRecord): Funding | undefined {
  const redpacketId = asFilledText(stored.redpacketId)?.trim();
  if (!redpacketId) return undefined;
  const filled = OPTIONAL.flatMap((name) => {
    const value = asFilledText(stored[name])?.trim();
    return value ? [[name, value]] : [];
  });
  return {
    redpacketId,
    from: asFilledText(stored.from)?.trim() ?? '',
    createdAt: asNumber(stored.createdAt) ?? 0,
    ...Object.fromEntries(filled),
  };
}

const newestOf = accountRecord('vorna_pending_redpacket_okx_fund', jsonRecord(readFunding));
const othersOf = accountRecord(
  'vorna_redpacket_fundings',
  jsonRecord((stored) => ({
    fundings: recordsOf(stored.fundings).flatMap((one) => readFunding(one) ?? []),
  })),
);
const inTurn = serialQueue();

export const isPaidFor = ({ signedTx, txHash }: Funding): boolean => !!(signedTx || txHash);

/** All of one user, the newest first. */
export const fundingsOf = (userId: string): Promise<Funding[]> =>
  inTurn(async () => {
    const [newest, others] = await Promise.all([newestOf(userId).read(), othersOf(userId).read()]);
    return [...(newest ? [newest] : []), ...(others?.fundings ?? [])];
  });

/** One for each red packet: a new one moves the one before it aside, never away. */
export const keepFunding = (userId: string, funding: Funding): Promise<void> =>
  inTurn(async () => {
    const isOther = (one: Funding) => one.redpacketId !== funding.redpacketId;
    let before: Funding | undefined;
    // Fails where the store can't be read: what it holds must not be written over.
    await newestOf(userId).update((known) => (before = known));
    let isOlder = false;
    await othersOf(userId).update((known) => {
      const fundings = known?.fundings ?? [];
      isOlder = !fundings.every(isOther);
      if (isOlder) return { fundings: fundings.map((one) => (isOther(one) ? one : funding)) };
      const all = before && isOther(before) ? [before, ...fundings] : fundings;
      return all.length ? { fundings: all } : undefined;
    });
    if (!isOlder) await newestOf(userId).write(funding);
  });

export const dropFunding = (userId: string, redpacketId: string): Promise<void> =>
  inTurn(async () => {
    const isOther = (one: Funding) => one.redpacketId !== redpacketId;
    await newestOf(userId).update((known) => (known && isOther(known) ? known : undefined));
    await othersOf(userId).update((known) => {
      const fundings = known?.fundings.filter(isOther) ?? [];
      return fundings.length ? { fundings } : undefined;
    });
  });
