import type { TokenDetailRecord } from '@/foundation/api/wallet/tokenDetail';
import { isNativeToken, NATIVE_TOKEN, type TokenBalanceRow } from '@/foundation/api/wallet/tokens';

type Known = Pick<
  TokenBalanceRow,
  | 'chainId'
  | 'chainIndex'
  | 'tokenAddress'
  | 'walletAddress'
  | 'symbol'
  | 'name'
  | 'logoUrl'
  | 'decimals'
  | 'chainLabel'
  | 'explorerUrl'
>;

/** The details of a token from its row in the list, until the server has answered or when it doesn't. */
export function buildTokenDetailFallback(known: Known): TokenDetailRecord {
  const { chainLabel, explorerUrl: explorer, ...token } = known;
  const address = token.tokenAddress.trim();
  const contractAddress = isNativeToken(address) ? null : address;
  const place = contractAddress ? `token/${contractAddress}` : `address/${token.walletAddress}`;
  return {
    ...token,
    tokenAddress: contractAddress ?? NATIVE_TOKEN,
    contractAddress,
    chainName: chainLabel,
    explorerUrl: explorer && `${explorer.replace(/\/$/, '')}/${place}`,
    officialWebsite: null,
    socialUrls: [],
    volume24h: null,
    marketCap: null,
  };
}
