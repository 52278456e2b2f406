import { type UnknownRecord, asFilledText, asNumber, recordsOf } from '@/foundation/api/records';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { accountRecord, jsonRecord, type StoredRecord } from '@/foundation/storage/storedRecord';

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
  /** The card that its chat shows meanwhile, and which chat that is. */
  card?: string;
  conversationID?: string;
}

const OPTIONAL = ['signedTx', 'txHash', 'state', 'amount', 'card', 'conversationID'] as const;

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

/** Fails where the store can't be read: what it holds must not count as missing. */
async function load<T>(record: StoredRecord<T>): Promise<T | undefined> {
  let held: T | undefined;
  await record.update((known) => (held = known));
  return held;
}

export const isPaidFor = ({ signedTx, txHash }: Funding): boolean => !!(signedTx || txHash);

const isFor =
  ({ redpacketId }: Pick<Funding, 'redpacketId'>) =>
  (one: Funding) =>
    one.redpacketId === redpacketId;

/** All of one user, the newest first. Fails where the store can't be read: nobody may pay again for that. */
export const fundingsOf = (userId: string): Promise<Funding[]> =>
  inTurn(async () => {
    const newest = await load(newestOf(userId));
    const others = await load(othersOf(userId));
    return [...(newest ? [newest] : []), ...(others?.fundings ?? [])];
  });

/** One for each red packet: a new one moves the one before it aside, never away. */
export const keepFunding = (userId: string, funding: Funding): Promise<void> =>
  inTurn(async () => {
    const [newest, others] = [newestOf(userId), othersOf(userId)];
    const isSame = isFor(funding);
    const aside = (await load(others))?.fundings ?? [];
    if (aside.some(isSame)) {
      return others.write({ fundings: aside.map((one) => (isSame(one) ? funding : one)) });
    }
    const before = await load(newest);
    if (before && !isSame(before)) await others.write({ fundings: [before, ...aside] });
    return newest.write(funding);
  });

/** Ends one as it was when it was read: a payment that has come since then stays. */
export const dropFunding = (userId: string, funding: Funding): Promise<void> =>
  inTurn(async () => {
    const { signedTx, txHash } = funding;
    const isSame = isFor(funding);
    const stays = (one: Funding) =>
      !isSame(one) || one.signedTx !== signedTx || one.txHash !== txHash;
    await newestOf(userId).update((known) => (known && stays(known) ? known : undefined));
    await othersOf(userId).update((known) => {
      const fundings = known?.fundings.filter(stays) ?? [];
      return fundings.length ? { fundings } : undefined;
    });
  });

/** Phones may hold one under the number of the account, which was its place before there were several. */
export async function takeOverFunding(account: string, userId: string): Promise<void> {
  const earlier = newestOf(account);
  const funding = account !== userId && (await load(earlier));
  if (!funding) return;
  if (isPaidFor(funding)) await keepFunding(userId, funding);
  await earlier.remove();
}
