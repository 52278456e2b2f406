import { queryOptions, type QueryClient } from '@tanstack/react-query';
import { tokenDetailQuery, walletChainsQuery, type WalletChain } from '@/foundation/api/wallet';
import { isNativeToken } from '@/foundation/api/walletTokens';
import { withFirstServingNode } from '@/wallet/core/transfer/askNode';
import { resolveChainRpcUrls } from '@/wallet/core/transfer/chainNodes';
import { walletsOfQuery } from '@/wallet/core/walletsOf';
import { readChainVerdict } from './chainVerdict';
import type { TokenTransferPayload } from './transferPayload';
import { transferState, type TransferState } from './transferState';

const HASH = /^0x[0-9a-f]{64}$/i;
const LONGEST_PAUSE_MS = 60_000;

async function tokenOf(client: QueryClient, card: TokenTransferPayload, chains: WalletChain[]) {
  const { chainId, tokenAddress = '' } = card;
  if (isNativeToken(tokenAddress)) {
    const chain = chains.find((one) => one.chainId === chainId);
    return { symbol: chain?.nativeSymbol ?? '', decimals: 18 };
  }
  const token = await client.ensureQueryData(tokenDetailQuery({ chainId, tokenAddress }));
  return { symbol: token.symbol?.trim() || 'TOKEN', decimals: token.decimals };
}

async function readState(
  client: QueryClient,
  card: TokenTransferPayload,
  from: string,
  to: string,
): Promise<TransferState> {
  if (!HASH.test(card.txHash)) return 'unproved';
  const chains = await client.ensureQueryData(walletChainsQuery(true));
  const verdict = await withFirstServingNode(resolveChainRpcUrls(card.chainId, chains), (ask) =>
    readChainVerdict(ask, card.txHash),
  );
  // Most cards are asked about while they wait; the rest matters once there is something to compare.
  if (!verdict) return 'pending';
  const [token, payer, receiver] = await Promise.all([
    tokenOf(client, card, chains),
    client.fetchQuery(walletsOfQuery(from)),
    client.fetchQuery(walletsOfQuery(to)),
  ]);
  return transferState(card, { verdict, token, payer, receiver });
}

/** What the chain says of a card between these two people; asked again until that is final. */
export const transferStateQuery = (card: TokenTransferPayload, from: string, to: string) =>
  queryOptions({
    queryKey: ['transferState', from, to, card],
    queryFn: ({ client }) => readState(client, card, from, to),
    retry: false,
    staleTime: ({ state: { data } }) => (data === 'confirmed' || data === 'failed' ? Infinity : 0),
    refetchInterval({ state: { data, dataUpdateCount, errorUpdateCount } }) {
      if (data !== undefined && data !== 'pending') return false;
      return Math.min(1000 * 2 ** (dataUpdateCount + errorUpdateCount), LONGEST_PAUSE_MS);
    },
  });
