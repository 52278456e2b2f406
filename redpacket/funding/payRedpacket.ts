import type { FundStatus, RedpacketCreateQuote } from '@/foundation/api/redpackets';
import { walletChainsQuery } from '@/foundation/api/wallet/chains';
import { isNativeToken, type ChatPaymentToken } from '@/foundation/api/wallet/tokens';
import { PermanentlyRefusedError } from '@/foundation/outbox/outbox';
import { queryClient } from '@/foundation/query/queryClient';
import { myId } from '@/foundation/session/perAccount';
import { TUIStore } from '@/platform/im/engine';
import { finishEarlierPayments } from '@/wallet/core/payments/earlierPayments';
import { newPaymentNote, payWithWallet } from '@/wallet/core/payments/payWithWallet';
import { withPayer, type Payer } from '@/wallet/core/payments/payer';
import { isMade } from '@/wallet/core/payments/standing';
import { buildTransferTx } from '@/wallet/core/transfer/buildTransferTx';
import { resolveChainRpcUrls } from '@/wallet/core/chain/chainRpcUrls';
import { pendingCardOf } from '@/redpacket/cards/cardPayloads';
import {
  fundedRedpackets,
  pendingRedpacketFunds,
  type PendingRedpacketFundRecovery,
} from './pendingRedpacketFunds';

/** "waiting" stays on the device and is reported again; "refused" has been told and is over. */
type Report = FundStatus | 'waiting' | 'refused';

/** From "funding" on the red packet is paid for, and can't be cancelled any more. */
export type RedpacketPaymentStage = 'preparing' | 'signing' | 'funding';

interface PaymentRun {
  /** False once the user has left the payment. */
  isWanted(): boolean;
  onStage(stage: RedpacketPaymentStage): void;
}

/**
 * Pays for a red packet. Signed payments stay on the device until the service has accepted or refused them, so nothing
 * is paid twice or forgotten. To be called at the tap.
 */
export const payRedpacket = (
  quote: RedpacketCreateQuote,
  token: ChatPaymentToken,
  run: PaymentRun,
): Promise<Report> =>
  withPayer(token.fromAddress, async (payer) => {
    let isPaid = false;
    const onSigned = () => {
      isPaid = true;
      run.onStage('funding');
    };
    try {
      run.onStage('preparing');
      const isFor = ({ redpacketId }: PendingRedpacketFundRecovery) =>
        redpacketId === quote.redpacketId;
      const paid = (await pendingRedpacketFunds.waiting()).find(
        (one) => isFor(one) && isMade(one.standing),
      );
      // The earlier payment may be reported just when the user taps again.
      const taken = fundedRedpackets.get(quote.redpacketId);
      if (taken) return taken;
      if (!paid) return await payFrom(payer, quote, token, { ...run, onSigned });
      onSigned();
      return await pendingRedpacketFunds.deliver(paid);
    } catch (error) {
      if (!isPaid || myId() !== payer.userId) throw error;
      return error instanceof PermanentlyRefusedError ? 'refused' : 'waiting';
    }
  });

async function payFrom(
  payer: Payer,
  quote: RedpacketCreateQuote,
  { tokenAddress, decimals }: ChatPaymentToken,
  { isWanted, onStage, onSigned }: PaymentRun & { onSigned(): void },
): Promise<FundStatus> {
  const from = payer.expectedFrom;
  const { redpacketId, chainId, platformAddress: to, fundAmountWei: amountWei } = quote;
  const { chatId, type, targetUserId, amount: given } = quote.order;
  const purpose = [chainId, tokenAddress, chatId, type, targetUserId, Number(given)].join(' ');
  await finishEarlierPayments({ from, chainId, purpose });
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
  const card = pendingCardOf(quote);
  const chat = TUIStore.getConversationModel(card.conversationID);
  const anchor = chat?.lastMessage?.lastSequence ?? 0;
  const what = { redpacketId, amount, payee: chat?.getShowName(), anchor, purpose, ...card };
  onStage('signing');
  return payWithWallet(
    pendingRedpacketFunds,
    { from, chainId, ...newPaymentNote(), ...what },
    { ...payer, rawTx, isWanted, onSigned },
  );
}
