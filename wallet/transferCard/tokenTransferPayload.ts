import { asIdText, type UnknownRecord } from '@/foundation/api/records';
import { businessIdOf } from '@/platform/im/customPayload';

const TOKEN_TRANSFER_BUSINESS_ID = 'vorna_token_transfer';

/** The card of a transfer, written by the payer's app. It only claims a payment; the chain has the truth. */
export interface TokenTransferPayload {
  businessID: typeof TOKEN_TRANSFER_BUSINESS_ID;
  version: 1;
  txHash: string;
  chainId: string;
  /** Decimal text, as the payer has entered it. */
  amount: string;
  symbol: string;
  /** Left out for the chain's own coin. */
  tokenAddress?: string;
  status: 'pending' | 'success' | 'failed';
}

export type TransferClaim = Omit<TokenTransferPayload, 'businessID' | 'version' | 'status'>;

const STATUSES = ['success', 'failed'] as const;
/** Longer than the amount of any payment. To group tens of thousands of digits would hold up the chat for seconds. */
const LONGEST_AMOUNT = 100;

/** Null for any other card, and for one without the required fields. */
export function parseTransferMessagePayload(card: UnknownRecord): TokenTransferPayload | null {
  if (businessIdOf(card) !== TOKEN_TRANSFER_BUSINESS_ID) return null;
  const [txHash, chainId, amount, symbol, tokenAddress] = [
    card.txHash,
    card.chainId,
    card.amount,
    card.symbol,
    card.tokenAddress,
  ].map(asIdText);
  if (!txHash || !chainId || !amount || !symbol || amount.length > LONGEST_AMOUNT) return null;
  const said = String(card.status).toLowerCase();
  return {
    businessID: TOKEN_TRANSFER_BUSINESS_ID,
    version: 1,
    txHash,
    chainId,
    amount,
    symbol,
    ...(tokenAddress && { tokenAddress }),
    status: STATUSES.find((one) => one === said) ?? 'pending',
  };
}

/** The text for apps that can't draw the card. Always in Chinese, as the reader's language isn't known. */
function buildTransferChatDescription(amount: string, symbol: string): string {
  const [much, what] = [amount.trim(), symbol.trim()];
  return much && what ? `转账 ${much} ${what}` : '转账';
}

/** The id of a payment's card. The service keeps one message for each id, so a payment can't be shown twice. */
export const transferMessageID = (payer: string, txHash: string): string =>
  `${payer}-${txHash.trim().toLowerCase()}`;

/** The custom element that carries the card. */
export function transferElement(claim: TransferClaim) {
  const { txHash, chainId, amount, symbol, tokenAddress = '' } = claim;
  const payload: TokenTransferPayload = {
    businessID: TOKEN_TRANSFER_BUSINESS_ID,
    version: 1,
    txHash: txHash.trim(),
    chainId: chainId.trim(),
    amount: amount.trim(),
    symbol: symbol.trim(),
    ...(tokenAddress.trim() && { tokenAddress: tokenAddress.trim() }),
    status: 'pending',
  };
  const description = buildTransferChatDescription(amount, symbol);
  return { data: JSON.stringify(payload), description, extension: '' };
}
