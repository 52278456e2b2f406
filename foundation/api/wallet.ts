import { infiniteQueryOptions, queryOptions } from '@tanstack/react-query';
import { accessToken } from '@/foundation/session/accessToken';
import { appHeaders, appJsonHeaders } from './headers';
import { asFilledText, asIdText, asRecord, isRecord, type UnknownRecord } from './records';
import { dataOf, refuseUserCentre, sendJson, type RequestOptions } from './transport';
import {
  asAmount,
  asDecimals,
  asWebLink,
  isNativeToken,
  NATIVE_TOKEN,
  normalizeTokenLogoUrl,
  readTokenBalance,
  tokenAddressForApi,
  type TokenBalance,
  type TokenRef,
} from './walletTokens';

const CHAINS_FRESH_MS = 300_000;
const PAGE = 20;

/** A non-zero code is a failure whether or not the answer carries data. */
export async function askWallet(
  token: string,
  path: string,
  options: Pick<RequestOptions, 'method' | 'body'> = {},
): Promise<unknown> {
  const headers = options.body ? appJsonHeaders(token) : appHeaders(token);
  const answer = await sendJson(`/api/wallet/${path}`, { ...options, headers });
  if (!answer.isOk) refuseUserCentre(answer, token);
  return dataOf(answer, 'walletError.requestFailed') ?? answer.body;
}

/** Leaves out what is not there. */
export function withQuery(path: string, values: Record<string, string | number | undefined>) {
  const filled = Object.entries(values)
    .map(([key, value]) => [key, String(value ?? '').trim()])
    .filter(([, value]) => value !== '');
  return filled.length ? `${path}?${new URLSearchParams(filled)}` : path;
}

export const recordsOf = (value: unknown): UnknownRecord[] =>
  Array.isArray(value) ? value.filter(isRecord) : [];

// ---- chains ----

export interface WalletChain {
  /** Decimal text. */
  chainId: string;
  chainName: string;
  nativeSymbol: string;
  logoUrl: string | null;
  explorerUrl: string | null;
  isTestnet: boolean;
  isEnabled: boolean;
  rpcUrls: string[];
}

function readChain(record: UnknownRecord): WalletChain {
  const chainId = asIdText(record.chainId);
  const listed = Array.isArray(record.rpcUrls) ? record.rpcUrls : [];
  return {
    chainId,
    chainName: asFilledText(record.chainName) ?? `Chain ${chainId}`,
    nativeSymbol: asFilledText(record.nativeSymbol) ?? '',
    logoUrl: normalizeTokenLogoUrl(record.logoUrl),
    explorerUrl: asWebLink(record.explorerUrl),
    isTestnet: record.isTestnet === true,
    isEnabled: record.isEnabled !== false,
    rpcUrls: [record.rpcUrl, ...listed].flatMap((url) => asFilledText(url)?.trim() ?? []),
  };
}

export async function getWalletChains(
  token: string,
  includeTestnet = false,
): Promise<WalletChain[]> {
  const answer = await askWallet(token, `chains?includeTestnet=${includeTestnet}`);
  return recordsOf(answer)
    .map(readChain)
    .filter((chain) => chain.chainId !== '');
}

/** Nearly every page of the wallet asks for it, and it hardly ever changes. */
export const walletChainsQuery = (includeTestnet = false) =>
  queryOptions({
    queryKey: ['wallet', 'chains', includeTestnet],
    queryFn: () => getWalletChains(accessToken(), includeTestnet),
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

export interface WalletBalances {
  walletAddress: string;
  tokens: TokenBalance[];
}

export async function getTokenBalances(
  token: string,
  filter: TokenFilter & {
    filterRisk?: boolean;
    minValueUsd?: number;
    /** Makes the server look at the chains again. */
    refresh?: boolean;
  } = {},
): Promise<WalletBalances> {
  const { filterRisk = true, minValueUsd, refresh } = filter;
  const path = withQuery('tokens/balances', {
    filterRisk: String(filterRisk),
    ...filterFields(filter),
    minValueUsd,
    refresh: refresh ? 'true' : undefined,
  });
  const { walletAddress, tokens } = asRecord(await askWallet(token, path));
  return {
    walletAddress: asFilledText(walletAddress)?.trim() ?? '',
    tokens: recordsOf(tokens).map(readTokenBalance),
  };
}

export interface ManagedToken extends TokenBalance {
  isImported: boolean;
  updatedAt: string | null;
}

export interface TokenManageList {
  walletAddress: string;
  addedTokens: ManagedToken[];
  hiddenTokens: ManagedToken[];
}

const readManagedToken = (record: UnknownRecord): ManagedToken => ({
  ...readTokenBalance(record),
  isImported: record.isImported === true,
  updatedAt: asFilledText(record.updatedAt) ?? null,
});

async function readManageList(path: string): Promise<TokenManageList> {
  const answer = asRecord(await askWallet(accessToken(), path));
  return {
    walletAddress: asFilledText(answer.walletAddress)?.trim() ?? '',
    addedTokens: recordsOf(answer.addedTokens).map(readManagedToken),
    hiddenTokens: recordsOf(answer.hiddenTokens).map(readManagedToken),
  };
}

/** What the wallet shows and what it hides, for the page that changes it. */
export const tokenManageListQuery = (filter: TokenFilter) =>
  queryOptions({
    queryKey: ['wallet', 'tokens', 'managed', filter],
    queryFn: () =>
      readManageList(
        withQuery('tokens/manage-list', {
          filterRisk: 'false',
          minValueUsd: 0,
          ...filterFields(filter),
        }),
      ),
  });

export const hiddenTokensQuery = (filter: TokenFilter) =>
  queryOptions({
    queryKey: ['wallet', 'tokens', 'hidden', filter],
    queryFn: () =>
      readManageList(
        withQuery('tokens/manage-list', { isHidden: 'true', ...filterFields(filter) }),
      ),
  });

/** Makes every list of tokens stale: `queryClient.invalidateQueries({ queryKey: walletTokensKey })`. */
export const walletTokensKey = ['wallet', 'tokens'] as const;

export async function setUserTokenVisibility(
  token: string,
  { chainId, tokenAddress }: TokenRef,
  isVisible: boolean,
): Promise<void> {
  const place = [chainId, tokenAddressForApi(tokenAddress)].map(encodeURIComponent).join('/');
  await askWallet(token, `tokens/${place}/visibility`, { method: 'PUT', body: { isVisible } });
}

export interface TokenImport extends TokenRef {
  symbol?: string;
  name?: string;
  /** Only where the user or the chain knows them; the server reads a contract's own. */
  decimals?: string;
  logoUrl?: string;
}

export async function importUserToken(token: string, given: TokenImport): Promise<void> {
  const { chainId, tokenAddress, ...details } = given;
  const filled = Object.entries(details)
    .map(([key, value]) => [key, value?.trim()])
    .filter(([, value]) => value);
  const body = {
    chainId: chainId.trim(),
    tokenAddress: tokenAddressForApi(tokenAddress),
    ...Object.fromEntries(filled),
  };
  await askWallet(token, 'tokens/import', { method: 'POST', body });
}

export interface TokenDetailRecord extends TokenRef {
  chainIndex: string;
  walletAddress: string;
  symbol: string | null;
  name: string | null;
  logoUrl: string | null;
  decimals: number | null;
  officialWebsite: string | null;
  socialUrls: string[];
  volume24h: string | null;
  marketCap: string | null;
  chainName: string | null;
  /** The token's or the wallet's own page there. */
  explorerUrl: string | null;
  /** Null for the chain's own coin. */
  contractAddress: string | null;
}

function readTokenDetail(record: UnknownRecord, asked: TokenRef): TokenDetailRecord {
  const chainId = asIdText(record.chainId) || asked.chainId;
  const address = asFilledText(record.tokenAddress)?.trim() ?? asked.tokenAddress;
  const isNative = isNativeToken(address);
  const socials = isRecord(record.socialUrls)
    ? Object.values(record.socialUrls)
    : Array.isArray(record.socialUrls)
      ? record.socialUrls
      : [];
  return {
    chainId,
    chainIndex: asIdText(record.chainIndex) || chainId,
    tokenAddress: isNative ? NATIVE_TOKEN : address,
    walletAddress: asFilledText(record.walletAddress)?.trim() ?? '',
    symbol: asFilledText(record.symbol) ?? null,
    name: asFilledText(record.name) ?? null,
    logoUrl: normalizeTokenLogoUrl(record.logoUrl),
    decimals: isNative ? 18 : asDecimals(record.decimals),
    officialWebsite: asWebLink(record.officialWebsite),
    socialUrls: socials.flatMap((link) => asWebLink(link) ?? []),
    volume24h: asAmount(record.volume24h),
    marketCap: asAmount(record.marketCap),
    chainName: asFilledText(record.chainName) ?? null,
    explorerUrl: asWebLink(record.explorerUrl),
    contractAddress: isNative ? null : (asFilledText(record.contractAddress)?.trim() ?? address),
  };
}

export const tokenDetailQuery = ({ chainId, tokenAddress }: TokenRef) =>
  queryOptions({
    queryKey: ['wallet', 'token', chainId, tokenAddressForApi(tokenAddress)],
    async queryFn() {
      const address = encodeURIComponent(tokenAddress.trim() || NATIVE_TOKEN);
      const path = withQuery(`tokens/${address}`, { chainId });
      return readTokenDetail(asRecord(await askWallet(accessToken(), path)), {
        chainId,
        tokenAddress,
      });
    },
  });

// ---- transfers ----

export interface WalletTransaction {
  /** Tells two tokens apart that one transaction has moved. */
  key: string;
  chainId: string;
  txHash: string;
  fromAddress: string;
  toAddress: string;
  /** Decimal text in units of the token; empty where the server knows none. */
  amount: string;
  symbol: string;
  status: 'pending' | 'success' | 'failed';
  /** As the server writes it: a date and a time. */
  txTime: string;
  explorerUrl: string | null;
}

const STATUSES = ['pending', 'success', 'failed'] as const;

function readTransaction(record: UnknownRecord): WalletTransaction {
  const transaction = {
    chainId: asIdText(record.chainId),
    txHash: asIdText(record.txHash),
    fromAddress: asIdText(record.fromAddress),
    toAddress: asIdText(record.toAddress),
    amount: asAmount(record.amount) ?? '',
    symbol: asFilledText(record.symbol) ?? '',
    status: STATUSES.find((one) => one === asIdText(record.status).toLowerCase()) ?? 'success',
    txTime: asIdText(record.txTime),
    explorerUrl: asWebLink(record.explorerUrl),
  };
  const { chainId, txHash, fromAddress, toAddress, symbol } = transaction;
  const token = asFilledText(record.tokenAddress)?.toLowerCase() ?? symbol;
  return { key: [chainId, txHash, token, fromAddress, toAddress].join(':'), ...transaction };
}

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

/** Newest first, a page at a time. */
export const walletTransactionsQuery = (filter: TransactionFilter = {}) =>
  infiniteQueryOptions({
    queryKey: ['wallet', 'transactions', filter],
    initialPageParam: '',
    async queryFn({ pageParam: cursor }) {
      const path = withQuery('transactions', { ...filter, cursor, limit: PAGE });
      const { items, cursor: next, hasMore } = asRecord(await askWallet(accessToken(), path));
      const following = hasMore === true ? asIdText(next) : '';
      return { items: recordsOf(items).map(readTransaction), next: following || undefined };
    },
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

export async function ingestTransfer(token: string, record: TransferIngestRecord): Promise<void> {
  await askWallet(token, 'transactions/ingest', { method: 'POST', body: record });
}

/** Asks the server to look now whether the chain has it. */
export async function confirmTransfer(
  token: string,
  txHash: string,
  chainId: string,
): Promise<void> {
  const path = `transactions/${encodeURIComponent(txHash)}/confirm?chainId=${encodeURIComponent(chainId)}`;
  await askWallet(token, path, { method: 'POST', body: {} });
}
