import { createRateLimit } from '@/local/api/rateLimit';
import type { Transfer } from '@/local/chain/chainIndex';
import type { LocalContext } from '@/local/service';
import type { createCounterparts } from './counterparts';
import { networkOf, type Holdings } from './holdings';
import { inUnits } from './units';

/** Payments worth less are not announced; they are only in the wallet's history. */
const LEAST_USD = 0.001;
const HOUR_MS = 3_600_000;

/**
 * Limits notices of received payments: the coins of this machine cost nothing, so anybody can pay somebody all day,
 * also from many wallets. The first ones of each payer are always announced.
 */
export function createReceiptRateLimit() {
  const isFirst = createRateLimit(3, HOUR_MS);
  const mayTellOf = createRateLimit(20, HOUR_MS);
  const mayTell = createRateLimit(600, HOUR_MS);
  return (recipient: string, payer: string) => {
    const pair = `${recipient} ${payer}`;
    return isFirst(pair) || (mayTellOf(pair) && mayTell(recipient));
  };
}

/** Vorna writes to everybody whose wallet has just received something. */
export function notifyReceivers(
  { chains, gate, accounts, im }: LocalContext,
  { describe, isTrusted }: Holdings,
  explorer: string,
  counterpart: ReturnType<typeof createCounterparts>,
) {
  const isNewsOf = createReceiptRateLimit();

  async function notifyReceiver({
    chain: id,
    hash,
    token,
    sender,
    recipient,
    amount,
    time,
  }: Transfer) {
    const owner = gate.wallets.ownerOf(recipient);
    const account = owner === undefined ? undefined : accounts.byId(owner);
    const chain = (await chains.open()).get(id);
    if (!account || !chain || !isTrusted(account, id, token)) return;
    const payer = accounts.byId(gate.wallets.ownerOf(sender) ?? 0);
    if (payer && im.people.hasBlocked(account.imUserId, payer.imUserId)) return;
    const facts = await describe(chain, token);
    if (!facts) return;
    const received = inUnits(amount, facts.decimals);
    const isDust = facts.price !== undefined && Number(received) * facts.price < LEAST_USD;
    if (isDust || !isNewsOf(recipient, String(payer?.id ?? sender))) return;
    const card = {
      businessID: 'vorna_wallet_receive',
      amount: received,
      symbol: facts.symbol,
      chainId: String(id),
      chainName: networkOf(id).chainName,
      fromAddress: sender,
      ...counterpart(account, { txHash: hash, address: sender, isIn: true, token }),
      txHash: hash,
      txTime: new Date(time * 1000).toISOString(),
      explorerUrl: `${explorer}/tx/${hash}`,
    };
    im.sendCustom({ user: account.imUserId }, card);
  }
  chains.onNews((hashes) => {
    const isNews = ({ status, isNft, sender, recipient, amount }: Transfer) =>
      status === 'success' && !isNft && sender !== recipient && amount !== '0';
    for (const transfer of hashes.flatMap(chains.index.transfersIn).filter(isNews)) {
      void notifyReceiver(transfer).catch((error: unknown) => console.error('[wallet]', error));
    }
  });
}
