import * as z from 'zod/mini';
import { queryOptions } from '@tanstack/react-query';
import { listOf, textOrNumber } from '@/foundation/schemas/schemas';
import { api, type Query } from '@/foundation/api/client';
import { normalizeTokenAddressForApi, tokenBalance, type TokenRef } from './tokens';
import { walletKey, WALLET_FAILED } from './walletCalls';

export interface TokenFilter {
  walletAddress?: string;
  /** All chains when left out. */
  chainIds?: readonly string[];
}

const filterFields = ({ walletAddress, chainIds = [] }: TokenFilter) => ({
  chains: chainIds.join(','),
  walletAddress,
});

const balances = z.object({ walletAddress: textOrNumber, tokens: listOf(tokenBalance) });
export type WalletBalances = z.infer<typeof balances>;

/** The balances of all tokens, worthless ones included; with `refresh` the server reads the chains again. */
export const getTokenBalances = (filter: TokenFilter, refresh: boolean, signal?: AbortSignal) =>
  api.get('/api/wallet/tokens/balances', {
    query: { filterRisk: true, ...filterFields(filter), minValueUsd: 0, refresh: refresh || null },
    read: balances,
    signal,
    ...WALLET_FAILED,
  });

const tokenManageList = z.object({
  walletAddress: textOrNumber,
  addedTokens: listOf(tokenBalance),
  hiddenTokens: listOf(tokenBalance),
});

const readManageList = (query: Query, signal: AbortSignal) =>
  api.get('/api/wallet/tokens/manage-list', {
    query,
    read: tokenManageList,
    signal,
    ...WALLET_FAILED,
  });

/** All tokens with whether the wallet shows them, for the page that manages them. */
export const tokenManageListQuery = (filter: TokenFilter) =>
  queryOptions({
    queryKey: [...walletKey, 'tokens', 'managed', filter],
    queryFn: ({ signal }) =>
      readManageList({ filterRisk: false, minValueUsd: 0, ...filterFields(filter) }, signal),
  });

export const hiddenTokensQuery = (filter: TokenFilter) =>
  queryOptions({
    queryKey: [...walletKey, 'tokens', 'hidden', filter],
    queryFn: ({ signal }) => readManageList({ isHidden: true, ...filterFields(filter) }, signal),
  });

/** Makes every list of tokens stale: `queryClient.invalidateQueries({ queryKey: walletTokensKey })`. */
export const walletTokensKey = [...walletKey, 'tokens'] as const;

export function setUserTokenVisibility({ chainId, tokenAddress }: TokenRef, isVisible: boolean) {
  const place = [chainId, normalizeTokenAddressForApi(tokenAddress)]
    .map(encodeURIComponent)
    .join('/');
  return api.put(`/api/wallet/tokens/${place}/visibility`, { isVisible }, WALLET_FAILED);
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
    tokenAddress: normalizeTokenAddressForApi(tokenAddress),
    ...Object.fromEntries(filled),
  };
  return api.post('/api/wallet/tokens/import', body, WALLET_FAILED);
}
