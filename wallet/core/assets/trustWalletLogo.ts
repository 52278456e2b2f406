import { isNativeToken, type TokenRef } from '@/foundation/api/wallet/tokens';

const LOGO_HOST = process.env.EXPO_PUBLIC_TOKEN_LOGO_HOST || 'https://raw.githubusercontent.com';
const BASE_COIN_LOGO = process.env.EXPO_PUBLIC_BASE_COIN_LOGO || null;

const SLUGS: Record<string, string> = {
  1: 'ethereum',
  56: 'smartchain',
  97: 'smartchain',
  137: 'polygon',
  8453: 'base',
  42161: 'arbitrum',
  10: 'optimism',
};

/** The logo in the public collection, for tokens whose server knows none. */
export function buildTrustWalletLogoUrl({ chainId, tokenAddress }: TokenRef): string | null {
  const chain = chainId.trim();
  const address = tokenAddress.trim().toLowerCase();
  const isNative = isNativeToken(address);
  if (chain === '8453' && isNative) return BASE_COIN_LOGO;
  const slug = SLUGS[chain];
  if (!slug) return null;
  const folder = `${LOGO_HOST}/trustwallet/assets/master/blockchains/${slug}`;
  if (isNative) return `${folder}/info/logo.png`;
  return /^0x[0-9a-f]{40}$/.test(address) ? `${folder}/assets/${address}/logo.png` : null;
}
