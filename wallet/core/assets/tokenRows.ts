import { queryOptions, type QueryClient } from '@tanstack/react-query';
import { getTokenBalances, type WalletBalances } from '@/foundation/api/wallet/balances';
import { walletChainsQuery, type WalletChain } from '@/foundation/api/wallet/chains';
import { tokenBalanceRow, type TokenBalanceRow } from '@/foundation/api/wallet/tokens';
import {
  storedQueryPersister,
  storedAnswerSchema,
  type KeptAnswer,
} from '@/foundation/query/lastKnown';
import { listOf } from '@/foundation/schemas/schemas';
import { myId } from '@/foundation/session/perAccount';
import type { AuthData } from '@/foundation/session/session.types';
import { accountRecord, recordBy } from '@/foundation/storage/storedRecord';
import { WalletError } from '@/wallet/core/walletError';
import { getSelectedWalletChainId } from './selectedWalletChainId';
import { buildTrustWalletLogoUrl } from './trustWalletLogo';
import { walletKey } from '@/foundation/api/wallet/walletCalls';

/** From this value on a token stands among the main ones. */
export const WALLET_MAIN_ASSET_MIN_USD = 1;

export function tokenRowsOf(
  { walletAddress, tokens }: WalletBalances,
  chains: readonly WalletChain[],
): TokenBalanceRow[] {
  const chainOf = new Map(chains.map((chain) => [chain.chainId, chain]));
  return tokens.map((token) => {
    const chain = chainOf.get(token.chainId);
    return {
      ...token,
      logoUrl: token.logoUrl ?? buildTrustWalletLogoUrl(token),
      chainLabel: chain?.chainName ?? `Chain ${token.chainId}`,
      walletAddress,
      explorerUrl: chain?.explorerUrl ?? null,
    };
  });
}

/** Tokens of some value, and the small change. */
export function splitWalletAssetSections(rows: readonly TokenBalanceRow[]) {
  const isMain = ({ valueUsd }: TokenBalanceRow) =>
    Number.parseFloat(valueUsd ?? '0') >= WALLET_MAIN_ASSET_MIN_USD;
  return { mainItems: rows.filter(isMain), smallItems: rows.filter((row) => !isMain(row)) };
}

export interface TokenRowsFilter {
  walletAddress: string;
  /** The network; all of them when left out. */
  chainId?: string | null;
}

interface Reading {
  client: QueryClient;
  signal?: AbortSignal;
}

async function fetchFungibleTokenBalances(
  { client, signal }: Reading,
  { walletAddress, chainId }: TokenRowsFilter,
  refresh = false,
) {
  const chains = await client.ensureQueryData(walletChainsQuery());
  const chosen = chains.filter((chain) => !chainId || chain.chainId === chainId);
  const chainIds = chosen.map((chain) => chain.chainId);
  const balances = await getTokenBalances({ walletAddress, chainIds }, refresh, signal);
  if (!chosen.length && !balances.tokens.length) throw new WalletError('noChains');
  return tokenRowsOf(balances, chains);
}

const rowsRecord = accountRecord<KeptAnswer<TokenBalanceRow[]>>(
  'vorna_wallet_token_rows',
  recordBy(storedAnswerSchema(listOf(tokenBalanceRow))),
);
/** Stored for the wallet's own page at the next start. Only the selected network is: payments ask for all of them. */
const lastRows = (chainId: string | null) => () => {
  const userId = myId();
  return userId && chainId === getSelectedWalletChainId() ? rowsRecord(userId) : undefined;
};

/** Deletes the stored balances at the end of a session, so that the next user doesn't see them. */
export const forgetTokenRows = (session: AuthData | null) =>
  session ? rowsRecord(session.im.userId).remove() : undefined;

/** The tokens of one wallet. Its key names the wallet, so a late answer never stands under another one. */
export const tokenRowsQuery = ({ walletAddress, chainId }: TokenRowsFilter) =>
  queryOptions({
    queryKey: [...walletKey, 'tokens', 'rows', walletAddress.toLowerCase(), chainId ?? 'all'],
    queryFn: (reading) => fetchFungibleTokenBalances(reading, { walletAddress, chainId }),
    persister: storedQueryPersister(lastRows(chainId ?? null)),
  });

/** Pull to refresh: the server reads the balances from the chains again, too. */
export const refreshTokenRows = (client: QueryClient, filter: TokenRowsFilter) =>
  client.fetchQuery({
    ...tokenRowsQuery(filter),
    queryFn: () => fetchFungibleTokenBalances({ client }, filter, true),
    staleTime: 0,
  });
