import { NATIVE, type Transfer } from '@/local/chain/chainIndex';
import { faucet } from '@/local/chain/localChain';
import { CHAIN_IDS } from '@/local/chain/localChains';
import { COIN_PAYMENT_FEE } from '@/local/chain/payer';
import type { LocalContext } from '@/local/service';
import { ACCEPTED } from './payments';
import type { Payouts } from './payouts';
import type { Redpacket } from './records';

/** Payments that nobody reports within this time are returned. */
const UNREPORTED_S = 3600;
const LOOK_MS = 5;

/**
 * Payments that belong to no red packet: they were never reported, or were wrong. `takeReplacement` counts one for the
 * red packet that it pays after all, and returns whether it did.
 */
export function createStrayPayments(
  { store, chains }: Pick<LocalContext, 'store' | 'chains'>,
  payouts: Payouts,
  takeReplacement: (payment: Transfer) => Promise<boolean>,
) {
  /** Time of the last look, in seconds. The first one takes in everything: the services may have been off for long. */
  let lastLook = 0;

  /** Payments to our wallets in all accepted tokens, since a while before the last look. */
  function* arrivals(): Generator<Transfer> {
    const now = Math.floor(Date.now() / 1000);
    for (const chain of CHAIN_IDS) {
      for (const token of ACCEPTED) {
        const pot = payouts.addressFor(token);
        yield* chains.index.paymentsTo(pot, { chain, token }, lastLook - 2 * UNREPORTED_S);
      }
    }
    lastLook = now;
  }
  let looking = arrivals();

  async function returnIfStray(payment: Transfer) {
    const { chain, hash, token, sender, amount, time } = payment;
    const reference = `return ${hash}`;
    if (sender === faucet.address.toLowerCase() || payouts.has(reference)) return;
    const owner = store.get<Redpacket>(
      'SELECT * FROM redpackets WHERE chain = ? AND fundHash = ? AND payer = ?',
      ...[chain, hash, sender],
    );
    if (!owner && (await takeReplacement(payment))) return;
    const isLost = owner
      ? owner.status === 'failed'
      : time < Math.floor(Date.now() / 1000) - UNREPORTED_S;
    const rest = BigInt(amount) - (token === NATIVE ? COIN_PAYMENT_FEE : 0n);
    if (!isLost || rest <= 0n) return;
    payouts.add({ reference, chain, token, recipient: sender, amount: String(rest) });
  }

  return {
    /** Returns stray payments for a few milliseconds at a time, since anybody may pay us all day. */
    async returnSome() {
      const ends = performance.now() + LOOK_MS;
      for (;;) {
        const { value, done } = looking.next();
        if (done) {
          looking = arrivals();
          return;
        }
        await returnIfStray(value);
        if (performance.now() > ends) return;
      }
    },
  };
}
