import * as z from 'zod/mini';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { count, listOf } from '@/foundation/schemas/schemas';
import { accountRecord, recordBy } from '@/foundation/storage/storedRecord';

const filled = z.string().check(z.trim(), z.minLength(1));
const maybe = z.catch(z.optional(filled), undefined);

const funding = z.object({
  redpacketId: filled,
  /** The wallet that pays. */
  from: z.catch(filled, ''),
  createdAt: count,
  /** The payment, once it is signed or the wallet has sent it. */
  signedTx: maybe,
  txHash: maybe,
  /** Of the hand-off that may still bring the payment. */
  state: maybe,
  /** For the user, should it be refused: amount and symbol. */
  amount: maybe,
  /** The card that its chat shows meanwhile, and which chat that is. */
  card: maybe,
  conversationID: maybe,
});

/** A red packet whose payment has begun and whose report is not accepted yet. */
export type Funding = z.infer<typeof funding>;

const newestOf = accountRecord('vorna_pending_redpacket_okx_fund', recordBy<Funding>(funding));
const othersOf = accountRecord(
  'vorna_redpacket_fundings',
  recordBy(z.object({ fundings: listOf<Funding>(funding) })),
);
const inTurn = serialQueue();

export const isPaidFor = ({ signedTx, txHash }: Funding): boolean => !!(signedTx || txHash);

const isFor =
  ({ redpacketId }: Pick<Funding, 'redpacketId'>) =>
  (one: Funding) =>
    one.redpacketId === redpacketId;

/** All of one user, the newest first. Fails where the store can't be read: nobody may pay again for that. */
export const fundingsOf = (userId: string): Promise<Funding[]> =>
  inTurn(async () => {
    const newest = await newestOf(userId).load();
    const others = await othersOf(userId).load();
    return [...(newest ? [newest] : []), ...(others?.fundings ?? [])];
  });

/** One for each red packet: a new one moves the one before it aside, never away. */
export const keepFunding = (userId: string, funding: Funding): Promise<void> =>
  inTurn(async () => {
    const [newest, others] = [newestOf(userId), othersOf(userId)];
    const isSame = isFor(funding);
    const aside = (await others.load())?.fundings ?? [];
    if (aside.some(isSame)) {
      return others.write({ fundings: aside.map((one) => (isSame(one) ? funding : one)) });
    }
    const before = await newest.load();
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
  const funding = account !== userId && (await earlier.load());
  if (!funding) return;
  if (isPaidFor(funding)) await keepFunding(userId, funding);
  await earlier.remove();
}
