import { normalizeTokenLogoUrl, type TokenRef } from '@/foundation/api/wallet/tokens';
import { buildTrustWalletLogoUrl } from '@/wallet/core/assets/trustWalletLogo';

export interface TokenLogoCandidate {
  uri: string;
  headers?: Record<string, string>;
}

/** Some hosts only answer browsers. */
const AS_BROWSER = {
  Accept: 'image/webp,image/apng,image/*,*/*;q=0.8',
  'User-Agent':
    'Mozilla/5.0 (Linux; Android 13) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/120.0.0.0 Mobile Safari/537.36',
};

/** The host that most logos come from, and its mirrors. */
const HOSTS: string = process.env.EXPO_PUBLIC_OKX_LOGO_HOSTS || 'static.okx.com';
const LOGO_HOSTS = HOSTS.split(',').map((host) => host.trim());

const MOST = 3;

function mirrorsOf(link: string, hosts: readonly string[]): string[] {
  const [main, first] = hosts;
  const from = [main, first].find((host) => host && link.includes(host));
  if (!from) return [];
  const others = from === main ? hosts.slice(1) : hosts.slice(0, 1);
  return others.map((host) => link.replace(from, host));
}

/** Where a token's logo may be found, the likeliest place first. */
export function tokenLogoCandidates(
  { logoUrl, ...token }: TokenRef & { logoUrl?: string | null },
  hosts: readonly string[] = LOGO_HOSTS,
): TokenLogoCandidate[] {
  const link = normalizeTokenLogoUrl(logoUrl);
  const collected = normalizeTokenLogoUrl(buildTrustWalletLogoUrl(token));
  const given = link
    ? [
        { uri: link },
        { uri: link, headers: AS_BROWSER },
        ...mirrorsOf(link, hosts).map((uri) => ({ uri })),
      ]
    : [];
  const isKnown = given.some(({ uri }) => uri === collected);
  return [...given, ...(collected && !isKnown ? [{ uri: collected }] : [])].slice(0, MOST);
}
