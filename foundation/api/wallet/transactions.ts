import * as z from 'zod/mini';
import { infiniteQueryOptions } from '@tanstack/react-query';
import {
  anyValue,
  flag,
  listOf,
  transformed,
  maybeText,
  text,
  textOrNumber,
} from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import { webLink } from './tokens';
import { walletKey, WALLET_FAILED } from './walletCalls';

const PAGE = 20;

const STATUSES = ['pending', 'success', 'failed'] as const;
const status = transformed(
  textOrNumber,
  (sent) => STATUSES.find((one) => one === sent.toLowerCase()) ?? 'success',
);

export const PAYMENT_PURPOSES = ['redpacket', 'redpacketRefund', 'gift'] as const;
export type PaymentPurpose = (typeof PAYMENT_PURPOSES)[number];
const paymentPurpose = transformed(anyValue, (sent) =>
  PAYMENT_PURPOSES.find((one) => one === sent),
);

const transaction = transformed(
  z.object({
    chainId: textOrNumber,
    txHash: textOrNumber,
    fromAddress: textOrNumber,
    toAddress: textOrNumber,
    tokenAddress: text,
    /** Decimal text in units of the token; empty where the server knows none. */
    amount: textOrNumber,
    symbol: text,
    status,
    /** As the server writes it: a date and a time. */
    txTime: textOrNumber,
    explorerUrl: webLink,
    /** The friend at the other end and the purpose of the payment, where the service knows them. */
    otherUserId: maybeText,
    purpose: paymentPurpose,
  }),
  ({ tokenAddress, ...sent }) => {
    const { chainId, txHash, fromAddress, toAddress, symbol } = sent;
    const token = tokenAddress.toLowerCase() || symbol;
    /** Tells two tokens apart that one transaction has moved. */
    const key = [chainId, txHash, token, fromAddress, toAddress].join(':');
    return { key, ...sent };
  },
);
export type WalletTransaction = z.infer<typeof transaction>;

/** Makes keys unique: one transaction can move the same token several times between the same two. */
export function withOwnKeys(transactions: readonly WalletTransaction[]): WalletTransaction[] {
  const times = new Map<string, number>();
  return transactions.map((transaction) => {
    const { key } = transaction;
    const before = times.get(key) ?? 0;
    times.set(key, before + 1);
    return before ? { ...transaction, key: `${key}:${before}` } : transaction;
  });
}

export interface TransactionFilter {
  /** The address of the wallet whose payments are listed. */
  from?: string;
  chainId?: string;
  tokenAddress?: string;
}

const ON_ITS_WAY_MS = 4000;
const isOnItsWay = ({ status }: WalletTransaction) => status === 'pending';

const transactionPage = transformed(
  z.object({ items: listOf(transaction), cursor: textOrNumber, hasMore: flag }),
  ({ items, cursor, hasMore }) => ({ items, next: (hasMore && cursor) || undefined }),
);

/** Newest first, a page at a time. */
export const walletTransactionsQuery = (filter: TransactionFilter = {}) =>
  infiniteQueryOptions({
    queryKey: [...walletKey, 'transactions', filter],
    initialPageParam: '',
    queryFn: ({ pageParam: cursor, signal }) =>
      api.get('/api/wallet/transactions', {
        query: { ...filter, cursor, limit: PAGE },
        read: transactionPage,
        signal,
        ...WALLET_FAILED,
      }),
    getNextPageParam: (page) => page.next,
    select: ({ pages }) => withOwnKeys(pages.flatMap(({ items }) => items)),
    // All pages that are known are read again, one after another: of a long past, only when asked to.
    refetchOnWindowFocus: ({ state }) => state.data?.pages.length === 1,
    // Nothing tells of confirmations, so pending payments, on the first page, are polled.
    refetchInterval: ({ state: { data } }) =>
      data?.pages.length === 1 && data.pages[0]?.items.some(isOnItsWay) ? ON_ITS_WAY_MS : false,
    gcTime: 0,
  });

/** A transfer that has left the app, so that it stands in the list before the chain has it. */
export interface TransferIngestRecord {
  from: string;
  chainId: string;
  txHash: string;
  fromAddress: string;
  toAddress: string;
  amount: string;
  symbol: string;
  /** Left out for the chain's own coin. */
  tokenAddress?: string;
  /** The hash under which it was reported before its wallet sent it anew. */
  replacedTxHash?: string;
}

export const ingestTransfer = (record: TransferIngestRecord) =>
  api.post('/api/wallet/transactions/ingest', record, WALLET_FAILED);

/** Asks the server to look now whether the chain has it. */
export const confirmTransfer = (txHash: string, chainId: string) =>
  api.post(
    `/api/wallet/transactions/${encodeURIComponent(txHash)}/confirm`,
    {},
    { query: { chainId }, ...WALLET_FAILED },
  );
