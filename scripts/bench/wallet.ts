import { NATIVE } from '@/local/chain/chainIndex';
import { button, rowOf, sees, signIn } from '@/tests/journeys/steps';
import { World } from '@/tests/journeys/phones';
import { buildBrowserApp } from '@/scripts/lib/build.mjs';
import { droppedFrames, untilShown } from './app';
import type { Measurement } from './im';

const PAYMENTS = 10_000;
const RUNS = 5;
/** As its row shows it. */
const NEWEST = '7,777';

/** Measures the wallet of a user with years of payments. */
export async function measureWallet(): Promise<Measurement[]> {
  await buildBrowserApp();
  const world = await World.start();
  try {
    const { store } = world.services.context;
    const phone = await world.phone('maya');
    await signIn(phone, 'Maya');
    const opened: number[] = [];
    for (let run = 0; run < RUNS; run += 1) {
      await phone.reload();
      await phone.getByRole('tab', { name: 'Me', exact: true }).click();
      await phone.waitForTimeout(1_500);
      await phone.evaluate('globalThis.__name = (named) => named');
      opened.push(await untilShown(phone, 'VTC', () => rowOf(phone, 'My Wallet').click()));
    }
    // Received payments that the chain has already reported.
    store.run(
      `WITH RECURSIVE numbers (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < ?),
         known AS (
           SELECT * FROM chain_transfers WHERE token = ? AND recipient IN (
             SELECT lower(walletAddress) FROM wallets
             WHERE account = (SELECT id FROM accounts WHERE email = 'maya@vorna.local')
           ) LIMIT 1
         )
       INSERT INTO chain_transfers (chain, hash, position, token, sender, recipient, amount, isNft, status, time)
       SELECT chain, 'bench' || n, 0, token, sender, recipient,
         CASE n WHEN 1 THEN '7777' ELSE n END || '000000000000000000', 0, status, unixepoch() - n
       FROM known, numbers`,
      PAYMENTS,
      NATIVE,
    );
    const history = await untilShown(phone, NEWEST, () => button(phone, 'History').click());
    await sees(phone, NEWEST);
    // The pages that the measured scrolling goes through are there already.
    await droppedFrames(phone);
    const dropped = await droppedFrames(phone);
    const median = opened.toSorted((a, b) => a - b)[Math.floor(RUNS / 2)] ?? NaN;
    return [
      { what: 'from a tap on My Wallet to its tokens, as they were last', ms: median },
      { what: `from a tap to the newest of ${PAYMENTS} payments`, ms: history },
      { what: `frames dropped in 3 s of scrolling them (a count)`, ms: dropped },
    ];
  } finally {
    await world.stop();
  }
}
