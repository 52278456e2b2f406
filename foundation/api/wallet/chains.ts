import * as z from 'zod/mini';
import { queryOptions } from '@tanstack/react-query';
import { flag, id, listOf, transformed, text } from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import { logoLink, webLink } from './tokens';
import { walletKey, WALLET_FAILED } from './walletCalls';

const CHAINS_FRESH_MS = 300_000;

const address = z.catch(z.string(), '');

const chain = transformed(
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
    queryKey: [...walletKey, 'chains', includeTestnet],
    queryFn: ({ signal }) =>
      api.get('/api/wallet/chains', {
        query: { includeTestnet },
        read: listOf(chain),
        signal,
        ...WALLET_FAILED,
      }),
    staleTime: CHAINS_FRESH_MS,
  });
