import { infiniteQueryOptions, queryOptions } from '@tanstack/react-query';
import * as z from 'zod/mini';
import {
  anything,
  flag,
  id,
  listOf,
  made,
  maybeText,
  maybeWritten,
  text,
  written,
} from '@/foundation/schemas/schemas';
import { api, type Query } from './client';
import { asRecord } from './records';
import {
  asWebLink,
  decimals,
  isNativeToken,
  logoLink,
  NATIVE_TOKEN,
  tokenAddressForApi,
  tokenBalance,
  webLink,
  type TokenRef,
} from './walletTokens';

const CHAINS_FRESH_MS = 300_000;
const PAGE = 20;
const FAILED = { failed: 'walletError.requestFailed' } as const;

// ---- chains ----

const address = z.catch(z.string(), '');

const chain = made(
  z.object({
    chainId: id,
    chainName: text,
    nativeSymbol: text,
    logoUrl: logoLink,
    explorerUrl: webLink,
    isTestnet: flag,
    isEnabled: z.catch(z.boolean(), true),
    rpcUrl: address,
    rpcUrls: listOf(address),
  }),
  ({ rpcUrl, ...sent }) => ({
    ...sent,
    chainName: sent.chainName || `Chain ${sent.chainId}`,
    rpcUrls: [rpcUrl, ...sent.rpcUrls].map((url) => url.trim()).filter(Boolean),
  }),
);
/** Its id is decimal text. */
export type WalletChain = z.infer<typeof chain>;

/** Nearly every page of the wallet asks for it, and it hardly ever changes. */
export const walletChainsQuery = (includeTestnet = false) =>
  queryOptions({
    queryKey: ['wallet', 'chains', includeTestnet],
    queryFn: ({ signal }) =>
      api.get('/api/wallet/chains', {
        query: { includeTestnet },
        read: listOf(chain),
        signal,
        ...FAILED,
      }),
    staleTime: CHAINS_FRESH_MS,
  });

// ---- tokens of a wallet ----

export interface TokenFilter {
  walletAddress?: string;
  /** All chains when left out. */
  chainIds?: readonly string[];
}

const filterFields = ({ walletAddress, chainIds = [] }: TokenFilter) => ({
  chains: chainIds.join(','),
  walletAddress,
});

const balances = z.object({ walletAddress: written, tokens: listOf(tokenBalance) });
export type WalletBalances = z.infer<typeof balances>;

/** Of everything that is worth something, or nothing; `refresh` makes the server look at the chains again. */
export const getTokenBalances = (filter: TokenFilter, refresh: boolean, signal?: AbortSignal) =>
  api.get('/api/wallet/tokens/balances', {
    query: { filterRisk: true, ...filterFields(filter), minValueUsd: 0, refresh: refresh || null },
    read: balances,
    signal,
    ...FAILED,
  });

const tokenManageList = z.object({
  walletAddress: written,
  addedTokens: listOf(tokenBalance),
  hiddenTokens: listOf(tokenBalance),
});
export type TokenManageList = z.infer<typeof tokenManageList>;

const readManageList = (query: Query, signal: AbortSignal) =>
  api.get('/api/wallet/tokens/manage-list', { query, read: tokenManageList, signal, ...FAILED });

/** What the wallet shows and what it hides, for the page that changes it. */
export const tokenManageListQuery = (filter: TokenFilter) =>
  queryOptions({
    queryKey: ['wallet', 'tokens', 'managed', filter],
    queryFn: ({ signal }) =>
      readManageList({ filterRisk: false, minValueUsd: 0, ...filterFields(filter) }, signal),
  });

export const hiddenTokensQuery = (filter: TokenFilter) =>
  queryOptions({
    queryKey: ['wallet', 'tokens', 'hidden', filter],
    queryFn: ({ signal }) => readManageList({ isHidden: true, ...filterFields(filter) }, signal),
  });

/** Makes every list of tokens stale: `queryClient.invalidateQueries({ queryKey: walletTokensKey })`. */
export const walletTokensKey = ['wallet', 'tokens'] as const;

export function setUserTokenVisibility({ chainId, tokenAddress }: TokenRef, isVisible: boolean) {
  const place = [chainId, tokenAddressForApi(tokenAddress)].map(encodeURIComponent).join('/');
  return api.put(`/api/wallet/tokens/${place}/visibility`, { isVisible }, FAILED);
}

export interface TokenImport extends TokenRef {
  symbol?: string;
  name?: string;
  /** Only where the user or the chain knows them; the server reads a contract's own. */
  decimals?: string;
  logoUrl?: string;
}

export function importUserToken(given: TokenImport): Promise<void> {
  const { chainId, tokenAddress, ...details } = given;
  const filled = Object.entries(details)
    .map(([key, value]) => [key, value?.trim()])
    .filter(([, value]) => value);
  const body = {
    chainId: chainId.trim(),
    tokenAddress: tokenAddressForApi(tokenAddress),
    ...Object.fromEntries(filled),
  };
  return api.post('/api/wallet/tokens/import', body, FAILED);
}

/** Sites by name, or a plain list of them. */
const links = made(anything, (sent) =>
  Object.values(asRecord(Array.isArray(sent) ? { ...sent } : sent)).flatMap(
    (link) => asWebLink(link) ?? [],
  ),
);

const tokenDetail = z.object({
  chainId: written,
  chainIndex: written,
  tokenAddress: written,
  walletAddress: written,
  symbol: maybeText,
  name: maybeText,
  logoUrl: logoLink,
  decimals,
  officialWebsite: webLink,
  socialUrls: links,
  volume24h: maybeWritten,
  marketCap: maybeWritten,
  chainName: maybeText,
  /** The token's or the wallet's own page there. */
  explorerUrl: webLink,
  /** Null for the chain's own coin. */
  contractAddress: maybeWritten,
});
export type TokenDetailRecord = z.infer<typeof tokenDetail>;

const tokenDetailOf = (asked: TokenRef) =>
  made(tokenDetail, (sent): TokenDetailRecord => {
    const chainId = sent.chainId || asked.chainId;
    const address = sent.tokenAddress || asked.tokenAddress;
    const isNative = isNativeToken(address);
    return {
      ...sent,
      chainId,
      chainIndex: sent.chainIndex || chainId,
      tokenAddress: isNative ? NATIVE_TOKEN : address,
      decimals: isNative ? 18 : sent.decimals,
      contractAddress: isNative ? null : (sent.contractAddress ?? address),
    };
  });

export const tokenDetailQuery = ({ chainId, tokenAddress }: TokenRef) =>
  queryOptions({
    queryKey: ['wallet', 'token', chainId, tokenAddressForApi(tokenAddress)],
    queryFn: ({ signal }) =>
      api.get(`/api/wallet/tokens/${encodeURIComponent(tokenAddress.trim() || NATIVE_TOKEN)}`, {
        query: { chainId },
        read: tokenDetailOf({ chainId, tokenAddress }),
        signal,
        ...FAILED,
      }),
  });

// ---- transfers ----

const STATUSES = ['pending', 'success', 'failed'] as const;
const status = made(
  written,
  (sent) => STATUSES.find((one) => one === sent.toLowerCase()) ?? 'success',
);

export const PAYMENT_PURPOSES = ['redpacket', 'redpacketRefund', 'gift'] as const;
export type PaymentPurpose = (typeof PAYMENT_PURPOSES)[number];
const paymentPurpose = made(anything, (sent) => PAYMENT_PURPOSES.find((one) => one === sent));

const transaction = made(
  z.object({
    chainId: written,
    txHash: written,
    fromAddress: written,
    toAddress: written,
    tokenAddress: text,
    /** Decimal text in units of the token; empty where the server knows none. */
    amount: written,
    symbol: text,
    status,
    /** As the server writes it: a date and a time. */
    txTime: written,
    explorerUrl: webLink,
    /** Where the service knows them: a friend at the other end, and what was paid for. */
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

/** One transaction can move the same token several times between the same two: each has its own key. */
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
  /** The wallet whose past is shown. */
  from?: string;
  chainId?: string;
  tokenAddress?: string;
}

const ON_ITS_WAY_MS = 4000;
const isOnItsWay = ({ status }: WalletTransaction) => status === 'pending';

const transactionPage = made(
  z.object({ items: listOf(transaction), cursor: written, hasMore: flag }),
  ({ items, cursor, hasMore }) => ({ items, next: (hasMore && cursor) || undefined }),
);

/** Newest first, a page at a time. */
export const walletTransactionsQuery = (filter: TransactionFilter = {}) =>
  infiniteQueryOptions({
    queryKey: ['wallet', 'transactions', filter],
    initialPageParam: '',
    queryFn: ({ pageParam: cursor, signal }) =>
      api.get('/api/wallet/transactions', {
        query: { ...filter, cursor, limit: PAGE },
        read: transactionPage,
        signal,
        ...FAILED,
      }),
    getNextPageParam: (page) => page.next,
    select: ({ pages }) => withOwnKeys(pages.flatMap(({ items }) => items)),
    // All pages that are known are read again, one after another: of a long past, only when asked to.
    refetchOnWindowFocus: ({ state }) => state.data?.pages.length === 1,
    // What is on its way arrives without a word; it stands on the first page.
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
}

export const ingestTransfer = (record: TransferIngestRecord) =>
  api.post('/api/wallet/transactions/ingest', record, FAILED);

/** Asks the server to look now whether the chain has it. */
export const confirmTransfer = (txHash: string, chainId: string) =>
  api.post(
    `/api/wallet/transactions/${encodeURIComponent(txHash)}/confirm`,
    {},
    { query: { chainId }, ...FAILED },
  );
