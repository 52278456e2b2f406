import type { RedpacketQuote } from '@/foundation/api/redpackets';
import { walletChainsQuery } from '@/foundation/api/wallet';
import { isNativeToken, type ChatPaymentToken } from '@/foundation/api/walletTokens';
import { queryClient } from '@/foundation/query/queryClient';
import type { AuthData } from '@/foundation/session/session.types';
import { sessionStore } from '@/foundation/session/sessionStore';
import {
  getActiveEvmWallet,
  isSameAddress,
  type ActiveEvmWallet,
} from '@/wallet/core/activeWallet';
import { prepareWallet } from '@/wallet/core/handoff/walletApps';
import { signTransactionRaw } from '@/wallet/core/signing/signTransaction';
import { buildTransferTx } from '@/wallet/core/transfer/buildTransfer';
import { resolveChainRpcUrls } from '@/wallet/core/transfer/chainNodes';
import { finishEarlierTransfer } from '@/wallet/core/transfer/lateTransfers';
import { mayStillBePaid, WalletError } from '@/wallet/core/walletError';
import { awaitedCardOf } from '../cards/cardPayloads';
import { dropFunding, fundingsOf, isPaidFor, keepFunding, type Funding } from './fundingRecords';
import {
  finishEarlierFundings,
  isSignedIn,
  reportFunding,
  resumeFundings,
  type Report,
} from './reportFunding';

/** From "funding" on the red packet is paid for: it can't be cancelled any more. */
export type PaymentStage = 'preparing' | 'signing' | 'funding';

interface PaymentRun {
  /** False once the user has left the payment. */
  isWanted(): boolean;
  onStage(stage: PaymentStage): void;
}

/**
 * Pays for a red packet. Whatever is signed stays on the device until the service has taken or refused it,
 * so nothing is ever paid twice or forgotten. To be called at the tap.
 */
export async function payRedpacket(
  quote: RedpacketQuote,
  token: ChatPaymentToken,
  run: PaymentRun,
): Promise<Report> {
  const { auth } = sessionStore.get();
  const wallet = getActiveEvmWallet(auth?.user, token.fromAddress);
  if (!auth || !wallet || !isSameAddress(wallet.walletAddress, token.fromAddress)) {
    throw new WalletError('noPayableWallet');
  }
  const closeWallet = prepareWallet(wallet);
  try {
    run.onStage('preparing');
    const { userId } = auth.im;
    const known = await fundingsOf(userId);
    const paid = known.find((one) => one.redpacketId === quote.redpacketId && isPaidFor(one));
    if (!paid) {
      await finishEarlierFundings(wallet.walletAddress);
      await finishEarlierTransfer(wallet.walletAddress);
    }
    const funding = paid ?? (await sign(quote, token, auth, wallet, run));
    run.onStage('funding');
    const report = await reportFunding(userId, funding);
    // It goes on when its payer is back; whoever is here now has nothing to do with it.
    if (!isSignedIn(userId)) throw new WalletError('cancelled');
    if (report === 'waiting') void resumeFundings();
    return report;
  } finally {
    closeWallet();
  }
}

async function sign(
  quote: RedpacketQuote,
  { tokenAddress, decimals }: ChatPaymentToken,
  { im: { userId }, loginMethod }: AuthData,
  { walletAddress: from, bindSource: walletBindSource }: ActiveEvmWallet,
  { isWanted, onStage }: PaymentRun,
): Promise<Funding> {
  const { redpacketId, chainId, platformAddress: to, fundAmountWei: amountWei } = quote;
  const chains = await queryClient.ensureQueryData(walletChainsQuery(true));
  const { rawTx } = await buildTransferTx({
    chainId,
    from,
    to,
    tokenAddress: isNativeToken(tokenAddress) ? undefined : tokenAddress,
    amountWei,
    decimals,
    rpcUrls: resolveChainRpcUrls(chainId, chains),
  });
  const amount = `${quote.fundAmount} ${quote.symbol}`;
  const place = awaitedCardOf(quote);
  const funding: Funding = { redpacketId, from, amount, ...place, createdAt: Date.now() };
  await keepFunding(userId, funding);
  try {
    if (!isWanted()) throw new WalletError('cancelled');
    onStage('signing');
    const signed = await signTransactionRaw(rawTx, {
      expectedFrom: from,
      walletBindSource,
      loginMethod,
      userId,
      onHandOff: (state) => keepFunding(userId, { ...funding, state }),
    });
    const isSent = 'txHash' in signed;
    // What is only signed was never paid.
    if (!isSent && !isWanted()) throw new WalletError('cancelled');
    onStage('funding');
    const paid = { ...funding, ...signed };
    await keepFunding(userId, paid).catch((error: unknown) => {
      if (!isSent) throw error;
    });
    return paid;
  } catch (error) {
    // An answer may still come for it; then the record tells what it has paid for.
    if (!mayStillBePaid(error)) await dropFunding(userId, funding);
    throw error;
  }
}
