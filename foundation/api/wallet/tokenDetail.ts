import * as z from 'zod/mini';
import { queryOptions } from '@tanstack/react-query';
import {
  anyValue,
  transformed,
  maybeText,
  maybeTextOrNumber,
  textOrNumber,
} from '@/foundation/schemas/schemas';
import { asRecord } from '@/foundation/api/records';
import { api } from '@/foundation/api/client';
import {
  asWebLink,
  decimals,
  isNativeToken,
  logoLink,
  NATIVE_TOKEN,
  normalizeTokenAddressForApi,
  type TokenRef,
  webLink,
} from './tokens';
import { walletKey, WALLET_FAILED } from './walletCalls';

/** Sites by name, or a plain list of them. */
const links = transformed(anyValue, (sent) =>
  Object.values(asRecord(Array.isArray(sent) ? { ...sent } : sent)).flatMap(
    (link) => asWebLink(link) ?? [],
  ),
);

const tokenDetail = z.object({
  chainId: textOrNumber,
  chainIndex: textOrNumber,
  tokenAddress: textOrNumber,
  walletAddress: textOrNumber,
  symbol: maybeText,
  name: maybeText,
  logoUrl: logoLink,
  decimals,
  officialWebsite: webLink,
  socialUrls: links,
  volume24h: maybeTextOrNumber,
  marketCap: maybeTextOrNumber,
  chainName: maybeText,
  /** The token's or the wallet's own page there. */
  explorerUrl: webLink,
  /** Null for the chain's own coin. */
  contractAddress: maybeTextOrNumber,
});
export type TokenDetailRecord = z.infer<typeof tokenDetail>;

const tokenDetailOf = (asked: TokenRef) =>
  transformed(tokenDetail, (sent): TokenDetailRecord => {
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
    queryKey: [...walletKey, 'token', chainId, normalizeTokenAddressForApi(tokenAddress)],
    queryFn: ({ signal }) =>
      api.get(`/api/wallet/tokens/${encodeURIComponent(tokenAddress.trim() || NATIVE_TOKEN)}`, {
        query: { chainId },
        read: tokenDetailOf({ chainId, tokenAddress }),
        signal,
        ...WALLET_FAILED,
      }),
  });
