import type { UnknownRecord } from '@/foundation/api/records';
import { PAYMENT_PURPOSES, type PaymentPurpose } from '@/foundation/api/wallet/transactions';
import { timeZone } from '@/foundation/time/present';
import { clockDigits, dateDigits } from '@/foundation/time/timeFormat';

const WALLET_RECEIVE_BUSINESS_ID = 'vorna_wallet_receive';

/** A payment that has reached one of the user's wallets. */
export interface WalletReceivePayload {
  /** Decimal text as it was sent, which is never rounded. */
  amount: string;
  symbol: string;
  chainName: string;
  fromAddress: string;
  /** The friend who has paid, and the purpose of the payment, where they are known. */
  otherUserId: string;
  purpose?: PaymentPurpose;
  txTime: string;
  explorerUrl: string;
}

const word = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value).trim() : '';
const onlyText = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');

/** Null for any other card, and for one without the required fields. */
export function parseWalletReceiveMessagePayload(card: UnknownRecord): WalletReceivePayload | null {
  // Matched exactly: no other spelling may pass for a notice of received money.
  const id = card.businessID ?? card.businessId ?? card.BusinessId;
  if (String(id).toLowerCase() !== WALLET_RECEIVE_BUSINESS_ID) return null;
  const [amount, symbol, chainId] = [word(card.amount), word(card.symbol), word(card.chainId)];
  const fromAddress = word(card.fromAddress);
  if (!amount || !symbol || !chainId || !fromAddress || !word(card.txHash)) return null;
  return {
    amount,
    symbol,
    chainName: word(card.chainName) || chainId,
    fromAddress,
    otherUserId: onlyText(card.otherUserId),
    purpose: PAYMENT_PURPOSES.find((one) => one === card.purpose),
    txTime: onlyText(card.txTime),
    explorerUrl: onlyText(card.explorerUrl),
  };
}

/** In the phone's own time; a text that is no time stays as it is. */
export function formatWalletReceiveTime(text: string, zone = timeZone.get()): string {
  if (!text.trim()) return '—';
  const time = /^\d{4}-\d{2}-\d{2}/.test(text) ? new Date(text) : new Date(NaN);
  if (Number.isNaN(time.getTime())) return text;
  return `${dateDigits(time, zone)} ${clockDigits(time, zone)}`;
}
